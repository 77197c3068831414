#pragma once

#include "game/spots/art_code_contract_library.h"

namespace game {

/// Checks scenes against their rules. The last rules stay read.
class ArtCodeEnforcer {
public:
    static ArtCodeEnforcer& Instance() { return engine::Single<ArtCodeEnforcer>(); }

    uint32_t rulesHash = 0;
    std::optional<RulesParser> rulesParser;

    /// None for a scene without rules.
    void LoadRules(const std::optional<std::string>& text, ILog* log = nullptr);
    /// Of the spots that the loaded scenes have now.
    bool CheckRules(const std::optional<std::string>& text, ILog* log = nullptr);
    List<std::string> LabelChoices(const std::optional<std::string>& text, ILog* log = nullptr);
};

/// A log that only hands on to the engine's.
class EngineDebugLog : public ILog {
public:
    static EngineDebugLog& Instance() { return engine::Single<EngineDebugLog>(); }

    void Info(const std::string& message) override { engine::Log::Write(engine::LogLevel::Info, message); }
    void Warning(const std::string& message) override { engine::Log::Write(engine::LogLevel::Warning, message); }
    void Error(const std::string& message) override { engine::Log::Write(engine::LogLevel::Error, message); }
};

}  // namespace game
