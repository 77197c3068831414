/*
 * Keeps one resource's number on a label and runs it up or down to the latest value. A count
 * change sets where the run starts and ends, the frame step moves the shown number along, and in
 * the peeking mode a second timer hides the view once the number has stood still for long enough.
 * Loaded data skips the run and is shown at once.
 */
#include "game/menus/hud/popup_resource_view.h"

#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/text/number.h"
#include "engine/widgets/layout/layout.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/activities/objectives_model.h"
#include "game/ui/effect_sounds.h"

namespace game {

using engine::Bind;

void PopupResourceView::init() {
    BaseMenuView::init();
    SetVisible(visibilityMode == VisibilityMode::ALWAYS_SHOW);
}

void PopupResourceView::Start() {
    init();
    Dispatcher& events = Dispatcher::Instance();
    events.AddListener(ObjectivesModelEvents::READY, Bind<&PopupResourceView::onDataLoaded>(this));
    events.AddListener(ResourceVO::COUNT_CHANGED, Bind<&PopupResourceView::OnCountChanged>(this));
    // If the model was ready before the listener was added, the first number is fetched here
    // rather than on the event.
    if (ObjectivesModel::Instance().ready()) onDataLoaded();
}

void PopupResourceView::onDataLoaded() {
    engine::Log::Info("Bram UI data loaded");
    SetResources(ResourceModel::Instance().resources);
}

bool PopupResourceView::IsMine(const ResourceVO& resource) const {
    return resource.id() == engine::EnumInfoOf<ResourceVO::ResourceType>().NameOf(int64_t(resourceType));
}

void PopupResourceView::SetResources(const List<std::shared_ptr<ResourceVO>>& resources) {
    for (const auto& resource : resources) {
        if (!IsMine(*resource)) continue;
        if (icon && !resource->iconURL.empty()) DownloadImage(resource->iconURL, icon.Get());
        // With both ends equal the frame step finds nothing to count, so the first number appears
        // without a run.
        count = countEnd = resource->currentCount();
        if (visibilityMode == VisibilityMode::ALWAYS_SHOW)
            object().SetActive(resource->displayType != ResourceVO::HIDDEN);
        ShowCount();
    }
}

void PopupResourceView::OnCountChanged(const std::string& id) {
    if (const auto resource = ResourceModel::Instance().getResourceByID(id)) onResourceChanged(resource);
}

void PopupResourceView::onResourceChanged(const std::shared_ptr<ResourceVO>& resource) {
    if (!resource || !IsMine(*resource)) return;
    // A change in the middle of a run goes on from the number now shown: at 14 on the way from 10
    // to 20, a change to 30 counts from 14 to 30.
    countStart = count;
    countEnd = resource->currentCount();
    countTimer = 0;
    lastUpdateTime = engine::Clock::Instance().GameTime();
    if (count == countEnd) return;
    if (countEnd > count && object().IsActive())
        EffectSounds::Instance().PlayAlone(resourceType == ResourceVO::ResourceType::HARD ? "more gems" : "more coins");
    if (animator && animator->object().IsActive()) {
        animator->Play(engine::NameHash("ResourceIcon_Play"), 0);
        if (audioSource && audioSource->Clip()) audioSource->PlayOnce(audioSource->Clip());
    }
    if (visibilityMode == VisibilityMode::PEEK_ON_CHANGE && !Showing()) Show();
}

int PopupResourceView::NextCount() {
    const engine::Clock& clock = engine::Clock::Instance();
    // The timer is 0 just before the first step of a run, so this measures how long the change
    // waited for a frame, not how long the run lasts.
    if (countTimer == 0 && clock.GameTime() - lastUpdateTime > countUpTimout) return countEnd;
    countTimer += clock.Frame();
    if (countTimer > maxCountTime) return countEnd;
    const int way = countEnd - countStart;
    const int least = int(countTimer * minCountPerSecond);
    const int value = int(float(countStart) + float(way) * countTimer / maxCountTime);
    // The even pace wins unless it is slower than the least one. With the defaults, 0 to 100 gives
    // 50 after half a second. From 0 to 4 it gives 1 after a quarter second, but the least is 2,
    // so the part is 2/4 and 2 is shown; after half a second the part is 5/4, which ends the run.
    if (std::abs(value - countStart) >= least) return value;
    const float part = std::abs(float(least) / float(way));
    return part >= 1 ? countEnd : int(std::lround(float(countStart) + part * float(way)));
}

void PopupResourceView::Frame() {
    if (count != countEnd) {
        count = NextCount();
        ShowCount();
        // Held at 0 while counting, so that the delay before hiding starts after the last step.
        peekTimer = 0;
    } else if (visibilityMode == VisibilityMode::PEEK_ON_CHANGE && Showing()) {
        peekTimer += engine::Clock::Instance().Frame();
        if (peekTimer >= peekDelay) Hide();
    }
}

void PopupResourceView::ShowCount() {
    if (label) label->SetText(engine::text::FromNumber(count));
    // A longer number takes more room.
    if (auto* row = object().Parent() ? object().Parent()->Get<engine::Layout>() : nullptr) row->RepositionSoon();
}

}  // namespace game
