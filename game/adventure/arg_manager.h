#pragma once

#include "engine/core/fields.h"
#include "game/core/store/collections.h"

namespace game {

/// Binds settings by name: each text is converted to the type of the member that it is for. It never throws for what
/// content says, but tells in plain words what is wrong with it.
///
/// The members are those of the type's `Fields()`; ones marked `required` must be among the settings.
class ArgManager {
public:
    /// A name, and its value or none.
    using Arg = std::pair<std::string, std::optional<std::string>>;

    static ArgManager& Instance();

    /// All errors, in the order in which they were found. Of a name that is there twice the last value stays.
    template <engine::HasFields T>
    List<std::string> ParseArgs(T& settings, const List<Arg>& args) const {
        return ParseMembers(MembersOf(settings), args);
    }
    /// An error, or none. A member whose value can't be read keeps the one it had; a name that no member has is logged
    /// and skipped.
    template <engine::HasFields T>
    std::optional<std::string> AddArg(T& settings, const std::string& name,
                                      const std::optional<std::string>& value) const {
        return Bind(MembersOf(settings), name, value);
    }
    template <engine::HasFields T>
    static List<std::string> GetArgNames() {
        List<std::string> names;
        engine::ForEachField<T>([&](const auto& field) { names.emplace_back(field.name); });
        return names;
    }

    static std::string GetExamples(const std::type_info& type);
    static bool SignedInteger(const std::type_info& type);
    static bool UnsignedInteger(const std::type_info& type);
    static bool Real(const std::type_info& type);

private:
    struct Member {
        std::string_view name;
        const std::type_info& type;
        bool required;
        void* value;
    };
    template <class T>
    static List<Member> MembersOf(T& settings) {
        List<Member> members;
        engine::ForEachField<T>([&](const auto& field) {
            using Type = typename std::remove_cvref_t<decltype(field)>::Type;
            members.push_back({field.name, typeid(Type), field.marks.required, &field.In(settings)});
        });
        return members;
    }
    static List<std::string> ParseMembers(const List<Member>& members, const List<Arg>& args);
    static std::optional<std::string> Bind(const List<Member>& members, const std::string& name,
                                           const std::optional<std::string>& value);
};

}  // namespace game
