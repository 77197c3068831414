#pragma once

#include "game/core/store/simple_data_provider.h"

namespace game {

/// A view's window on the store: reads, writes and listens to keys, and rewrites those that begin with "this." to the
/// view's scope. It remembers the listeners that were added through it, so that all of them can move to another scope
/// or go at once. Every view has one of its own; see `IDataListener`.
class UIDataProvider : public IGlobalStringDataProvider {
public:
    /// Without a path nothing is rewritten; with "popups.reward", "this.title" is "popups.reward.title".
    explicit UIDataProvider(std::string path = {})
        : UIDataProvider(std::make_unique<SimpleDataProvider>(std::move(path))) {}

    std::string Key(std::string_view key) const override { return scope_->Key(key); }

    /// Adds all of the other's listeners here too, each called at once with what it now watches.
    void TransferFrom(const UIDataProvider& other);
    void RemoveAll();

protected:
    explicit UIDataProvider(std::unique_ptr<const SimpleDataProvider> scope) : scope_(std::move(scope)) {}

private:
    void Register(std::string_view key, Record record) override;
    void Unregister(std::string_view key, const IRegisteredCallback& callback) override;
    /// By key as it was given, each key's in the order in which they were added.
    std::vector<std::pair<std::string, Record>> Records() const;

    std::unique_ptr<const SimpleDataProvider> scope_;
    Dictionary<std::string, List<Record>> listeners_;
};

/// A scope with several named roots: with {"sheet", "sheet.activities.a1"}, "this.sheet.title" is
/// "sheet.activities.a1.title".
class UICompositeDataProvider : public UIDataProvider {
public:
    explicit UICompositeDataProvider(const Dictionary<std::string, std::string>& map)
        : UIDataProvider(std::make_unique<AggregateDataProvider>(map)) {}
};

/// What every data-bound view implements. It calls `Util::InjectProvider(*this)` when it starts, and adds its listeners
/// through the provider it then has:
///
///     class StarsView : public engine::Component, public IDataListener {
///         void Start() override {
///             Util::InjectProvider(*this);
///             dataProvider->AddListener("this.stars", engine::Bind<&StarsView::OnStars>(this));
///         }
///     };
class IDataListener {
public:
    virtual ~IDataListener() = default;

    /// None until the view was given one. Replaced when the scope above the view changes: don't keep it elsewhere.
    std::shared_ptr<UIDataProvider> dataProvider;
};

}  // namespace game
