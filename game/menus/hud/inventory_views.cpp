/*
 * Covers the bag: its button, the things that fly into it, the panel that lists its contents and
 * the count of them. ManagerModel decides whether the panel is open. Things fly one at a time
 * while the others wait in a queue, and the end of one flight starts the next. The panel builds
 * its list anew on opening and, while open, when a count or the language changes. A tap on an item
 * puts its id into a global variable, for whoever asks for a thing.
 */
#include "game/menus/hud/inventory_views.h"

#include <algorithm>
#include <random>

#include "engine/core/log.h"
#include "engine/scene/world.h"
#include "engine/text/number.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/touch/activation.h"
#include "game/content/language_service.h"
#include "game/core/events/dispatcher.h"
#include "game/learning/activities/objectives_model.h"
#include "game/learning/resources/resource_model.h"
#include "game/menus/manager_model.h"
#include "game/ui/ui_click_index.h"
#include "game/ui/texts/label_text.h"

namespace game {

using engine::Bind;
using engine::Object;

namespace {
float Between(float from, float to) {
    // Static, so it is seeded once and later calls carry on its sequence.
    static std::mt19937 random{std::random_device()()};
    return std::uniform_real_distribution(from, to)(random);
}

bool IsInBag(const std::shared_ptr<ResourceVO>& resource) {
    return resource->isInventory && resource->currentCount() != 0;
}
}  // namespace

void BramUIInventoryButtonView::init() {
    AddClick(invButton.Get(), "invButton", "BramUIInventoryButtonView", Bind<&BramUIInventoryButtonView::OnInv>(this));
    FlagMenuView::init();
}

void BramUIInventoryButtonView::Start() {
    FlagMenuView::Start();
    Globals::Instance().AddListener(Vars::Inventory::DOOBER, Bind<&BramUIInventoryButtonView::CreateDoober>(this), false);
}

void BramUIInventoryButtonView::OnVisibilityChange(bool visible) {
    // It stays for what flies into it, and goes with the last one.
    if (visible || !_activeDoober) FlagMenuView::OnVisibilityChange(visible);
    // The panel closes at once, even when the button itself waits for a flight to end.
    if (!visible) ManagerModel::Instance().SetShowInventoryPanel(false);
}

void BramUIInventoryButtonView::OnInv() {
    ManagerModel& menus = ManagerModel::Instance();
    // The one that a talk has opened lies under the menu.
    if (menus.isInventoryLocked()) return menus.ToggleGameMenu(false);
    menus.SetShowInventoryPanel(!menus.showInventoryPanel());
}

void BramUIInventoryButtonView::CreateDoober(const std::shared_ptr<InventoryDooberData>& data) {
    if (!data) return;
    // While this is set a flight is on, and a further thing has to wait its turn.
    if (_activeDoober)
        _doobers.push_back(data);
    else
        Play(*data);
}

void BramUIInventoryButtonView::Play(const InventoryDooberData& data) {
    if (!dooberContainer || !doober_template) return;
    // The flag may have the button hidden. It is shown for the flight, and OnAnimFinishedHandler
    // puts it back to what the model says.
    Show();
    Object& doober = engine::widgets::AddChild(*dooberContainer, *doober_template);
    doober.SetActive(true);
    const DooberViewMembers* members = doober.Get<DooberViewMembers>();
    if (!members || !members->tweenX || !members->tweenY) {
        engine::Log::Error("What flies into the bag needs its tweens: {}", doober.Name());
        // Leaves before _activeDoober is set; otherwise the view would wait for the end of a
        // flight that never began.
        return engine::Destroy(&doober);
    }
    // The end of tweenY stands for the end of the whole flight; tweenX isn't listened to.
    _activeDoober = members->tweenY.Get();
    members->tweenY->onFinished.Add(Bind<&BramUIInventoryButtonView::OnAnimFinishedHandler>(this));
    // On the map the bag is another button.
    const auto bags = engine::World::Instance().FindAll<BagCountView>();
    // The first BagCountView in the world is the goal, and invButton only when there is none.
    const engine::Component* bag = bags.empty() ? (engine::Component*)invButton.Get() : bags.front();
    // The middle of the bag is turned from world coordinates into those of the container, whose
    // child the flying thing is. Without a widget to aim at, the template's own target stays.
    if (const auto* place = bag ? bag->Get<engine::Widget>() : nullptr)
        members->tweenX->to = dooberContainer->ToLocal(place->WorldCenter());
    // It comes from somewhere about the middle, where the player looks.
    members->tweenY->from = {0, Between(-300.0f, 300.0f), 0};
    members->tweenX->from = {Between(-500.0f, 500.0f), 0, 0};
    for (engine::Tween* tween : {(engine::Tween*)members->tweenX.Get(), (engine::Tween*)members->tweenY.Get()}) {
        // Comes after the new ends are set, so that the flight begins from them and not from where
        // the template stood.
        tween->ResetToBeginning();
        tween->PlayForward();
    }
    // A count of 3 shows as 3, while 0 leaves the label empty.
    if (members->lable) members->lable->SetText(data.count == 0 ? "" : engine::text::FromNumber(data.count));
    if (data.resource && !data.resource->iconURL.empty()) DownloadImage(data.resource->iconURL, members->texture.Get());
}

void BramUIInventoryButtonView::OnAnimFinishedHandler() {
    // The tween may sit deeper than the members, so the way up finds the object that has to go as
    // a whole.
    if (const DooberViewMembers* members = _activeDoober ? _activeDoober->object().GetAbove<DooberViewMembers>() : nullptr)
        engine::Destroy(&members->object());
    // Left set, it would send all later things into the queue with no flight to fetch them. Play
    // sets it again for the next one.
    _activeDoober = nullptr;
    // The bag may have been opened meanwhile, and stays.
    if (_doobers.empty()) return FlagMenuView::OnVisibilityChange(ManagerModel::Instance().showInvButton);
    // This copy of the pointer keeps the data alive once the queue has dropped its own.
    const auto next = _doobers.front();
    _doobers.pop_front();
    Play(*next);
}

void BramUIInventoryView::init() {
    FlagMenuView::init();
    if (!stepListGrid) return engine::Log::Error("Must provide a stepListGrid reference to BramUIInventoryView");
    stepListGrid->smooth = true;
    // The scroll view is looked for on the grid's direct parent alone; without one there, the list
    // simply isn't scrolled by this view.
    if (const Object* holder = stepListGrid->object().Parent()) stepScrollView = holder->Get<engine::ScrollView>();
    if (stepScrollView) stepScrollView->momentum = false;
}

// Goes through the model instead of showing the panel directly, so that the two can't disagree.
void BramUIInventoryView::ShowById(bool isShown) { ManagerModel::Instance().SetShowInventoryPanel(isShown); }

void BramUIInventoryView::Start() {
    FlagMenuView::Start();
    Dispatcher::Instance().AddListener(ResourceVO::COUNT_CHANGED, Bind<&BramUIInventoryView::OnCountChanged>(this));
    Dispatcher::Instance().AddListener(LanguageEvent::APPLIED, Bind<&BramUIInventoryView::OnLanguageApplied>(this));
    Globals::Instance().AddListener("runtime.adv.ui.exploring", Bind<&BramUIInventoryView::OnExploring>(this), false);
}

void BramUIInventoryView::OnExploring(bool isExploring) {
    // It would lie over the talk that begins. One that a talk has opened is locked, and stays.
    if (!isExploring) ManagerModel::Instance().SetShowInventoryPanel(false);
}

void BramUIInventoryView::Frame() {
    FlagMenuView::Frame();
    const ManagerModel& menus = ManagerModel::Instance();
    // On its way out it stays as it was.
    if (!menus.showInventoryPanel()) return;
    const bool isLocked = menus.isInventoryLocked();
    // The exchange stores the new state and returns the old one, so ShowLock runs only when the
    // lock flips. A second run in the same direction would shift the panels once more.
    if (std::exchange(isLocked_, isLocked) != isLocked) ShowLock(isLocked);
}

void BramUIInventoryView::ShowUse(Object& item) const {
    // It looks like something to press only while somebody asks for a thing.
    if (auto* button = item.Get<engine::Button>()) button->SetEnabled(isLocked_);
}

void BramUIInventoryView::ShowLock(bool isLocked) {
    // Reaches the items that are there already; drawInv does the same for those it makes later.
    if (stepListGrid)
        for (Object* item : stepListGrid->object().Children()) ShowUse(*item);
    if (close) close->object().SetActive(!isLocked);
    // Opened from the menu it lies over that; as a part of a talk it lies under it.
    constexpr int kUnderMenu = 10;
    // Moves each panel relative to its present depth: one at 30 goes to 20 with the lock and back
    // to 30 without it, which keeps the order among the panels.
    for (engine::Panel* panel : object().GetAllBelow<engine::Panel>(true))
        panel->SetDepth(panel->Depth() + (isLocked ? -kUnderMenu : kUnderMenu));
}

void BramUIInventoryView::OnVisibilityChange(bool visible) {
    FlagMenuView::OnVisibilityChange(visible);
    if (!visible) {
        // What was tapped for a look isn't offered to whoever asks for a thing later. Who asks now clears it himself.
        if (!isLocked_) Globals::Instance().Set(Vars::Inventory::ADDED_ITEM, std::string());
        return;
    }
    // Changes of count and language are passed over while the panel is closed, so the list may be
    // out of date by now.
    drawInv();
    if (stepScrollView) stepScrollView->ResetPosition();
}

void BramUIInventoryView::OnCountChanged(const std::string& id) {
    const auto& resources = ResourceModel::Instance().resources;
    // The event names the resource that changed; one that doesn't belong in the bag costs no
    // rebuild.
    const auto isThis = [&](const auto& resource) { return resource->isInventory && resource->id() == id; };
    if (ManagerModel::Instance().showInventoryPanel() && std::ranges::any_of(resources, isThis)) drawInv();
}

void BramUIInventoryView::OnLanguageApplied() {
    if (ManagerModel::Instance().showInventoryPanel()) drawInv();
}

void BramUIInventoryView::drawInv() {
    if (!stepListGrid || !InvItemTemplate) return;
    Object& grid = stepListGrid->object();
    for (Object* child : grid.Children()) engine::Destroy(child);
    const auto& resources = ResourceModel::Instance().resources;
    // The same test as in the loop below, so this is on exactly when no item is made.
    if (nothing) nothing->SetActive(std::ranges::none_of(resources, IsInBag));
    for (const auto& resource : resources) {
        if (!IsInBag(resource)) continue;
        Object& item = engine::widgets::AddChild(grid, *InvItemTemplate);
        item.SetActive(true);
        ShowUse(item);
        // Told apart by position: the first label takes the count and the second the name, so
        // their order in the template matters.
        const auto labels = item.GetAllBelow<engine::Label>(true);
        if (!labels.empty()) {
            labels[0]->SetText(engine::text::FromNumber(resource->currentCount()));
            // One of a thing needs no number.
            if (Object* badge = labels[0]->object().Parent(); badge != &item)
                badge->SetActive(resource->currentCount() > 1);
        }
        if (labels.size() > 1) LabelText().Show(labels[1], resource->name(), 0);
        if (!resource->iconURL.empty()) DownloadImage(resource->iconURL, item.GetBelow<engine::TextureView>(true));
        if (UIClickIndex* click = item.GetBelow<UIClickIndex>(true)) {
            // The id goes with the click, so one handler serves all items.
            click->stringId = resource->id();
            click->clickStringIdCallback = Bind<&BramUIInventoryView::_handleClick>(this);
        }
    }
    // New ones are at their places at once; only later changes glide.
    stepListGrid->smooth = false;
    stepListGrid->Reposition();
    stepListGrid->smooth = true;
    if (stepScrollView) stepScrollView->UpdatePosition();
}

void BramUIInventoryView::_handleClick(const std::string& id) {
    engine::Log::Info("... 1 inv view");
    Globals::Instance().Set(Vars::Inventory::ADDED_ITEM, id);
}

void BagCountView::Start() {
    Dispatcher::Instance().AddListener(ObjectivesModelEvents::READY, Bind<&BagCountView::Refresh>(this));
    Dispatcher::Instance().AddListener(ResourceVO::COUNT_CHANGED, Bind<&BagCountView::Refresh>(this));
    // The counts may be there before the first event.
    Refresh();
}

void BagCountView::Refresh() {
    int count = 0;
    // Adds up pieces and not kinds: three of one thing and one of another make 4.
    for (const auto& resource : ResourceModel::Instance().resources)
        if (IsInBag(resource)) count += resource->currentCount();
    if (badge) badge->SetActive(count > 0);
    if (label) label->SetText(engine::text::FromNumber(count));
}

}  // namespace game
