#pragma once

#include "game/core/store/i_global_string_data_provider.h"

namespace game {

/// A scope with one root: with the path "progress.a1", "this.stars" is "progress.a1.stars". Without a path nothing is
/// rewritten.
class SimpleDataProvider : public IGlobalStringDataProvider {
public:
    explicit SimpleDataProvider(std::string path = {}) : path_(std::move(path)) {}

    std::string Key(std::string_view key) const override;

private:
    std::string path_;
};

/// A scope with several named roots: with {"sheet", "sheet.activities.a1"}, "this.sheet.title" is
/// "sheet.activities.a1.title". Of two names that fit, the first one counts.
class AggregateDataProvider : public SimpleDataProvider {
public:
    explicit AggregateDataProvider(const Dictionary<std::string, std::string>& map);

    std::string Key(std::string_view key) const override;

private:
    struct Scope {
        std::string prefix;
        std::string root;
    };
    std::vector<Scope> map_;
};

}  // namespace game
