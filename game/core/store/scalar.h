#pragma once

#include "engine/core/fields.h"
#include "game/core/persistence/persistence_model.h"

namespace game {

/// One saved value, addressed by a prefix and an id. It holds nothing itself: every access goes to the save.
class Scalar {
public:
    std::string id;
    std::string statePrefix;

    std::string GetPersistenceId() const { return statePrefix + id; }

    int value() const { return Save().getInt(GetPersistenceId()); }
    void SetValue(int value) { Save().setInt(GetPersistenceId(), value); }
    bool boolValue() const { return Save().getBool(GetPersistenceId()); }
    void SetBoolValue(bool value) { Save().setBool(GetPersistenceId(), value); }
    std::string stringValue() const { return Save().getString(GetPersistenceId()); }
    void SetStringValue(std::string_view value) { Save().setString(GetPersistenceId(), value); }
    /// False after 0, false or an empty text was set.
    bool hasValue() const { return Save().hasValue(GetPersistenceId()); }

private:
    static PersistenceModel& Save() { return PersistenceModel::main(); }
};

/// The cell "id" of a record's row.
inline void ReadJson(const engine::Json& json, Scalar& scalar) { engine::ReadJson(json, scalar.id); }

}  // namespace game
