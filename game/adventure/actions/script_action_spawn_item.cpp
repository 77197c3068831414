#include "game/adventure/actions/script_action_spawn_item.h"

#include "engine/core/log.h"
#include "engine/physics/collider.h"
#include "engine/scene/world.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_model.h"
#include "game/adventure/adv_utils.h"
#include "game/content/bundles/bundle_manager.h"
#include "game/presentation/displays/place/object_scale_service.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "game/spots/art_code_contract_library.h"
#include "game/spots/art_labels.h"
#include "game/ui/pictures/transform_x.h"

namespace game {

using engine::Log;
using engine::Object;

namespace {

/// The first template of the item's pack; none when the pack can't be had.
engine::Task<std::shared_ptr<const engine::Template>> LoadTemplate(std::string pack) {
    BundleManager& bundles = BundleManager::Instance();
    const auto bundle = co_await bundles.GetBundleAsync(pack);
    std::shared_ptr<const engine::Template> found;
    if (!bundle) co_return found;
    for (const std::string& name : bundle->Names())
        if (!found) found = bundle->Load<engine::Template>(name);
    // It keeps what it needs.
    bundles.UnloadAssetBundle(pack);
    co_return found;
}

/// Of the actor who is to hold the item, if its place is one.
Object* HandFor(const ScriptItemVO& item) {
    const auto holder = AdvModel::Instance().getActorByID(item.spawnLocation);
    return holder && holder->sceneObject ? TransformX::FindChildRecursively(*holder->sceneObject, "RightHand", true)
                                         : nullptr;
}

/// A thing's own "Grip" says how it is turned in a hand.
void PutInHand(Object& hand, ScriptItemVO& item) {
    constexpr engine::Vec3 kInFingers{0, 0.09f, 0.02f}, kFacing{0, 90, 0};
    engine::Destroy(item.sceneObject.Get());
    Object& thing = item.objectTemplate->Instantiate(&hand);
    thing.SetName(item.id());
    thing.SetLocalPosition(kInFingers);
    const Object* grip = thing.Child("Grip");
    thing.SetLocalRotation(grip ? grip->LocalRotation() : engine::Quat::FromEuler(kFacing));
    item.sceneObject = thing;
}

const ArtCodeContract* SpotOf(const ScriptItemVO& item) {
    const auto* spot = ArtCodeContractLibrary::Instance().FindOne(ArtLabels::ItemLocation, item.spawnLocation);
    if (!spot) Log::Error("ScriptActionSpawnItem: Error: could not find location to spawn the item in the scene");
    return spot;
}

void PutAt(const Object& spot, ScriptItemVO& item) {
    engine::Destroy(item.sceneObject.Get());
    Object& holder = Object::New(item.id(), AdvModel::Instance().context());
    holder.SetPosition(spot.Position());
    holder.SetRotation(spot.Rotation());
    Object& thing = item.objectTemplate->Instantiate(&holder);
    const engine::Vec3 scale = ObjectScaleService::GetScale(engine::Vec3::One(), thing).scale;
    thing.SetLocalPosition({});
    thing.SetLocalRotation({});
    thing.SetLocalScale(scale);
    // In metres, so not on the thing, whose own size may be any.
    AdvUtils::AddEngageZone(holder, {0.5f, 2, 1.6f});
    // One may also come from behind or from a side, where the bench below it keeps one further away.
    constexpr engine::Vec3 kAround{1.6f, 0, 1.2f};
    auto& zone = *holder.Get<engine::BoxCollider>();
    zone.center.z -= kAround.z / 2;
    zone.size += kAround;
    holder.Add<ScriptItemView>().itemID = item.id();
    item.sceneObject = holder;
}

}  // namespace

bool ScriptActionSpawnItem::ValidateParams() {
    return item && !item->spawnLocation.empty() && (item->objectTemplate || !item->objectPackFileName().empty());
}

engine::Task<> ScriptActionSpawnItem::Place(std::shared_ptr<ScriptItemVO> item, engine::Callback<void()> placed) {
    if (!item->objectTemplate) item->objectTemplate = co_await LoadTemplate(item->objectPackFileName());
    // The adventure may have ended meanwhile, and another one begun.
    AdvModel& model = AdvModel::Instance();
    if (!model.context() || model.getScriptItemByID(item->id()) != item) co_return;
    if (!item->objectTemplate)
        Log::Error("The item {} has no template in {}", item->id(), item->objectPackURL);
    else if (Object* hand = HandFor(*item))
        PutInHand(*hand, *item);
    else if (const auto* spot = SpotOf(*item))
        PutAt(spot->object(), *item);
    placed();
}

bool ScriptActionSpawnItem::Execute() {
    Place(item, DuringThisRun(engine::Bind<&ScriptActionSpawnItem::OnPlaced>(Shared()))).Drop();
    return true;
}

void ScriptActionSpawnItem::OnPlaced() {
    if (!item->sceneObject || !focusOnItem) return Finish();
    Dispatcher::Instance().Dispatch(AdvEvent::CHANGE_FOCUS,
                                    std::make_shared<FocusParams>(nullptr, item, CamType::OBJECT));
    if (focusTime > 0)
        DelayAndFinish(float(focusTime));
    else
        Finish();
}

}  // namespace game
