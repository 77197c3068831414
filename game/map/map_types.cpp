/*
 * Registers the map's components with the engine by name and binds the map's model to its
 * interface. It holds no state and no logic of its own: one function does it all in a single pass.
 * A new component of the map needs its header among the includes and a row in that function.
 */
#include "game/map/map_types.h"

#include "game/core/store/provided.h"
#include "game/map/landscape/map_cam_view.h"
#include "game/map/landscape/map_focus_on_adventure.h"
#include "game/map/landscape/map_landscape_view.h"
#include "game/map/landscape/map_scenery.h"
#include "game/map/map_dex_view.h"
#include "game/map/map_elements.h"
#include "game/map/map_page_views.h"
#include "game/map/map_panel_view.h"
#include "game/map/map_root.h"
#include "game/map/map_scroll_view.h"
#include "game/map/map_transistion.h"
#include "game/map/places/adventure_button_challenge_elements.h"
#include "game/map/places/adventure_button_elements.h"
#include "game/map/places/adventure_button_view.h"
#include "game/map/places/map_adventures_data.h"
#include "game/map/places/map_call_view.h"
#include "game/map/places/map_confirm_view.h"
#include "game/map/places/map_onward_view.h"
#include "game/map/places/map_spots.h"
#include "game/map/places/map_title_view.h"
#include "game/map/places/skill_select_popup_view.h"
#include "game/map/places/visited_places_view.h"

namespace game {

// Each string repeats the spelling of its class, odd ones included, so a class that is renamed
// needs a decision about its string too. The rows are sorted with capitals before small letters,
// which is why the names in small letters come last.
void RegisterMapTypes() {
    using engine::ComponentTypes;
    ComponentTypes::Register<AdventureButtonChallengeElements>("AdventureButtonChallengeElements");
    // Not a double of the row above: this class holds the button parts of the earlier layout, the
    // other one those that `AdventureButtonView` reads.
    ComponentTypes::Register<AdventureButtonElements>("AdventureButtonElements");
    ComponentTypes::Register<AdventureButtonView>("AdventureButtonView");
    ComponentTypes::Register<MapAdventuresData>("MapAdventuresData");
    ComponentTypes::Register<MapBackgroundVertScroll>("MapBackgroundVertScroll");
    ComponentTypes::Register<MapCallView>("MapCallView");
    ComponentTypes::Register<MapCamView>("MapCamView");
    ComponentTypes::Register<MapConfirmView>("MapConfirmView");
    ComponentTypes::Register<MapCullObjectsByDepth>("MapCullObjectsByDepth");
    ComponentTypes::Register<MapDecorPopup>("MapDecorPopup");
    ComponentTypes::Register<MapDexView>("MapDexView");
    ComponentTypes::Register<MapDifficultyPath>("MapDifficultyPath");
    ComponentTypes::Register<MapFocusOnAdventure>("MapFocusOnAdventure");
    ComponentTypes::Register<MapLandscapeView>("MapLandscapeView");
    ComponentTypes::Register<MapNextElements>("MapNextElements");
    ComponentTypes::Register<MapOnwardView>("MapOnwardView");
    ComponentTypes::Register<MapPanelElements>("MapPanelElements");
    ComponentTypes::Register<MapPrevElements>("MapPrevElements");
    // Its `Created` asks the module manager for admission and only then starts `MapModel`, so this
    // component is what sets the map going.
    ComponentTypes::Register<MapRoot>("MapRoot");
    // Has no field that ties it to a `MapScrollView`. It looks up the one started last at each
    // drag and does nothing when there is none.
    ComponentTypes::Register<MapScrollForwarder>("MapScrollForwarder");
    ComponentTypes::Register<MapScrollView>("MapScrollView");
    ComponentTypes::Register<MapSkillRelayView>("MapSkillRelayView");
    ComponentTypes::Register<MapSpots>("MapSpots");
    ComponentTypes::Register<MapTitleView>("MapTitleView");
    ComponentTypes::Register<MapTransistion>("MapTransistion");
    ComponentTypes::Register<MapWidgetSetChildDepth>("MapWidgetSetChildDepth");
    ComponentTypes::Register<SkillSelectPopupView>("SkillSelectPopupView");
    ComponentTypes::Register<VisitedPlacesView>("VisitedPlacesView");
    ComponentTypes::Register<mapcameralimitdolly>("mapcameralimitdolly");
    ComponentTypes::Register<mapcloudscroll>("mapcloudscroll");
    ComponentTypes::Register<mapcomingsoonlight>("mapcomingsoonlight");
    ComponentTypes::Register<mapiconlookatcam>("mapiconlookatcam");
    ComponentTypes::Register<mapwidgetdistanceoffset>("mapwidgetdistanceoffset");
    // Lets other code ask for `IMapModel` through `Provided` without naming `MapModel`, the way
    // `AdventureButtonView` gets its `ITexturePool`.
    Provided<IMapModel>::By<MapModel>();
}

}  // namespace game
