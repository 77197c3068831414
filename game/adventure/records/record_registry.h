#pragma once

#include "engine/core/instances.h"
#include "game/adventure/adv_model.h"

namespace game {

/// The records that were made in code, by type. They stay for the whole run and take the place of what the model has.
class RecordRegistry {
public:
    static RecordRegistry& Instance() { return engine::Single<RecordRegistry>(); }

    /// Puts the record, unless it is there, and all others of its type into the model, in the order in which they were
    /// stored first. Throws `std::invalid_argument` for a second line of the same id.
    template <class Record>
    std::shared_ptr<Record> store(std::shared_ptr<Record> record) {
        auto& records = std::get<List<std::shared_ptr<Record>>>(stored_);
        if (std::ranges::find(records, record) == records.end()) records.push_back(record);
        Mirror(records);
        return record;
    }
    template <class Record>
    const List<std::shared_ptr<Record>>& stored() const {
        return std::get<List<std::shared_ptr<Record>>>(stored_);
    }

private:
    template <class... Records>
    using Lists = std::tuple<List<std::shared_ptr<Records>>...>;

    static void Mirror(const List<std::shared_ptr<ConfigDataVO>>& records);
    static void Mirror(const List<std::shared_ptr<ActorVO>>& records);
    static void Mirror(const List<std::shared_ptr<GoalVO>>& records);
    static void Mirror(const List<std::shared_ptr<ScriptElementVO>>& records);
    static void Mirror(const List<std::shared_ptr<ScriptContentVO>>& records);
    static void Mirror(const List<std::shared_ptr<AmbientAnimationVO>>& records);
    // The model keeps what it has of these.
    static void Mirror(const List<std::shared_ptr<LabelVO>>&) {}
    static void Mirror(const List<std::shared_ptr<ScreenDataVO>>&) {}
    static void Mirror(const List<std::shared_ptr<ScriptItemVO>>&) {}

    Lists<ConfigDataVO, LabelVO, ScreenDataVO, ActorVO, GoalVO, ScriptElementVO, ScriptContentVO, ScriptItemVO,
          AmbientAnimationVO>
        stored_;
};

}  // namespace game
