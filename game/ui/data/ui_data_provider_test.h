#pragma once

#include "game/ui/data/ui_data_provider_parent.h"

namespace game {

/// A strain on the views below it: in every frame they get thousands of scopes in turn.
class UIDataProviderTest : public engine::Component {
public:
    static constexpr std::string_view TEST_ROOT = "test.blah.blah";

protected:
    void Start() override;
    void Frame() override;

private:
    std::vector<std::string> providers;
    size_t current = 0;
};

}  // namespace game
