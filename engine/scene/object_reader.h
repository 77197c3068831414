#pragma once

#include "engine/scene/world.h"

namespace engine {

/// Makes objects from scene data. `docs/architecture.md` tells its form.
class ObjectReader : public References {
public:
    /// `kept` gets the roots that ask to stay while scenes are replaced.
    static std::vector<std::unique_ptr<Object>> ReadScene(std::string_view text, const std::string& name,
                                                          std::vector<Object*>& kept);
    static std::unique_ptr<Object> ReadTemplate(std::string_view text, const std::string& name);

    Thing* Find(std::string_view path) override;

private:
    explicit ObjectReader(std::string source) : source_(std::move(source)) {}

    struct Pending {
        Component* component;
        const JsonObject* fields;
    };

    std::unique_ptr<Object> Read(const Json& json, const Object* parent);
    void ReadInto(Object& object, const Json& json);
    void ReadComponents(Object& object, const Json& json);
    void ReadChildren(Object& object, const Json& json);
    void ReadPending();

    std::string source_;
    std::vector<Object*> roots_;
    std::vector<Object*> kept_;
    std::vector<Pending> pending_;
    Object* current_ = nullptr;
};

}  // namespace engine
