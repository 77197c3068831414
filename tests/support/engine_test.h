#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <mutex>

#include "engine/app/application.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "engine/scene/world.h"
#include "tests/support/temporary_folder.h"

/// A test with an empty application of its own. Nothing sleeps: `app.Step(seconds)` and `app.Run(seconds)` move time.
class EngineTest : public testing::Test {
public:
    EngineTest() {
        engine::Log::AddHook(engine::Bind<&EngineTest::OnLog>(this));
        engine::Files::Instance().SetPersistent(folder.Path());
    }
    ~EngineTest() override { engine::Log::RemoveHook(engine::Bind<&EngineTest::OnLog>(this)); }

    /// The texts logged so far at a level, and forgets them.
    std::vector<std::string> TakeLog(engine::LogLevel level) {
        const std::lock_guard lock(mutex_);
        std::vector<std::string> texts;
        std::erase_if(log_, [&](const engine::LogLine& line) {
            if (line.level != level) return false;
            texts.push_back(line.text);
            return true;
        });
        return texts;
    }

    /// The application's persistent folder, empty at first.
    TemporaryFolder folder;
    engine::Application app;

private:
    void OnLog(const engine::LogLine& line) {
        const std::lock_guard lock(mutex_);
        log_.push_back(line);
    }
    std::mutex mutex_;
    std::vector<engine::LogLine> log_;
};
