#pragma once

#include "engine/widgets/button.h"
#include "game/devtools/devtools_types.h"
#include "game/menus/manager_model.h"
#include "tests/game/map/map_support.h"

/// The sample course and the scene of the menus, without the map.
class MenusTest : public MapTest {
public:
    MenusTest() { game::RegisterDevtoolsTypes(); }
    void Open() {
        LoadCourse();
        engine::World::Instance().LoadAdditive("Manager").Drop();
        app.Run(0.5);
        Reports::Instance().all.clear();
    }
    /// By its path below the manager; behind its own name a menu may have an id.
    engine::Object& Menu(const std::string& path) {
        const size_t end = std::min(path.find('/'), path.size());
        const std::string name = path.substr(0, end);
        engine::Object* found = nullptr;
        if (const engine::Object* root = menus.context())
            for (engine::Object* menu : root->Children())
                if (!found && (menu->Name() == name || menu->Name().starts_with(name + "?")))
                    found = end == path.size() ? menu : menu->Child(path.substr(end + 1));
        if (!found) throw std::runtime_error("there is no " + path);
        return *found;
    }
    engine::Object& Part(const std::string& menu, const std::string& path) {
        return Menu(menu + "/Out/In/Page/" + path);
    }
    void Click(engine::Object& button) {
        button.Get<engine::Button>()->Click();
        app.Run(0.1);
    }
    /// What a label says that can be seen.
    static bool IsSaid(std::string_view text) {
        for (const engine::Object* root : engine::World::Instance().AllRoots())
            for (const engine::Label* label : root->GetAllBelow<engine::Label>())
                if (label->Text() == text) return true;
        return false;
    }

    game::ManagerModel& menus = game::ManagerModel::Instance();
};
