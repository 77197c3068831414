/*
 * Keeps the page on screen in step with the map name in `MapModel`. On start and at either of two
 * events it reads the name, copies the matching template below itself and adds views to the marked
 * objects. The page before is closed only after that, through the panel kept in `currentMap`.
 */
#include "game/map/map_dex_view.h"

#include "engine/core/log.h"
#include "engine/widgets/touch/activation.h"
#include "game/core/events/dispatcher.h"
#include "game/core/persistence/persistence_model.h"
#include "game/map/map_model.h"
#include "game/map/map_page_views.h"
#include "game/map/map_panel_view.h"
#include "game/map/places/adventure_button_view.h"

namespace game {

using engine::Bind;
using engine::Log;

namespace {

template <class View, class Marker>
void AddViews(const engine::Object& page) {
    for (Marker* marker : page.GetAllBelow<Marker>(true)) marker->object().template Add<View>();
}

}  // namespace

void MapDexView::Start() {
    // Empty entries are left out, so what `SetMap` finds here can be dereferenced.
    for (const auto& page : maps)
        if (page) mapMap_[page->Name()] = page;
    for (engine::Object* child : object().Children()) child->SetActive(false);
    Dispatcher::Instance().AddListener(MapEvent::MODEL_MAP_CHANGED, Bind<&MapDexView::OnMapChanged>(this));
    Dispatcher::Instance().AddListener(PersistenceModel::REMOTE_LOAD_COMPLETE, Bind<&MapDexView::OnMapChanged>(this));
    // The model may have named its map before anyone listened here.
    OnMapChanged();
}

void MapDexView::OnMapChanged() { SetMap(MapModel::Instance().map()); }

// The name isn't compared with that of the page that is up, so the same name builds a fresh copy.
void MapDexView::SetMap(const std::string& name) {
    if (name.empty()) return DestroyMap();
    if (const auto* page = mapMap_.Find(name)) return CreatMap(**page);
    Log::Error("Cannot find map: {}", name);
    // Without a usable first template the page before stays.
    if (maps.empty() || !maps.front()) return;
    Log::Info("Creating default map: {}", maps.front()->Name());
    CreatMap(*maps.front());
}

void MapDexView::CreatMap(const engine::Object& original) {
    engine::Object& page = engine::widgets::AddChild(object(), original);
    page.SetActive(false);
    page.SetActive(true);
    AddViews<AdventureButtonView, AdventureButtonChallengeElements>(page);
    AddViews<MapNextView, MapNextElements>(page);
    AddViews<MapPrevView, MapPrevElements>(page);
    BaseMenuView* panel = nullptr;
    if (const auto* marker = page.GetBelow<MapPanelElements>(true))
        panel = &marker->object().Add<MapPanelView>();
    else
        Log::Error("Maps need MapPanelElements so we know where to put the views");
    // `currentMap` still holds the page before. Were the new panel stored first, this would close
    // it instead.
    DestroyMap();
    currentMap = panel;
}

void MapDexView::DestroyMap() {
    if (BaseMenuView* before = currentMap.Get()) before->Close();
    currentMap = nullptr;
}

}  // namespace game
