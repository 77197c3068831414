#pragma once

#include "engine/core/callback.h"
#include "game/adventure/records/payloads.h"
#include "game/adventure/records/script_content_vo.h"
#include "game/adventure/records/script_element_vo.h"
#include "game/core/events/dispatcher.h"

namespace game {

class BaseMenuView;
struct ConfirmParameters;

/// What a script element does. The model runs it; it ends by `Finish`, at once or later, once a run.
///
/// Actions are shared: whatever outlasts a call (timers, listeners, waits) holds them, since a sheet may go while an
/// action waits. This one stands for a name that no action has: it is never valid.
class ScriptActionBase : public std::enable_shared_from_this<ScriptActionBase> {
public:
    virtual ~ScriptActionBase() = default;

    /// Runs that began, since the last reset.
    int runCount = 0;
    bool aborted = false;
    std::weak_ptr<ScriptElementVO> scriptElement;

    bool hasRun() const { return runCount > 0; }

    /// Runs it. Parameters that can't be used end its element as skipped, with a warning, and so does an action that
    /// fails.
    void DoExecute(bool dontReset);
    void AbortAndFinish();

    /// False when it could not start.
    virtual bool Execute() { return false; }
    virtual bool ValidateParams() { return false; }
    /// Its goal was left, or it is skipped. It finishes nothing any more by itself.
    virtual void Abort() { aborted = true; }
    /// Its goal was left in the middle, and so was what a later step would have ended.
    virtual void LetGo() {}
    /// Completes its element, once a run and only while that is the one that runs.
    virtual void Finish();
    virtual void Reset();

    /// For messages.
    std::string ClassName() const;

protected:
    /// The latest run was neither aborted nor finished.
    bool IsRunning() const { return !aborted && !finished_; }
    /// The same callback, which does nothing once this run has ended, also when another one has begun.
    engine::Callback<void()> DuringThisRun(engine::Callback<void()> callback);
    /// In game time, while the adventure is there.
    void DelayAndFinish(float seconds);
    void DelayAndX(float seconds, const engine::Callback<void()>& callback);

    /// The callback runs once the popup has gone, or soon if there is none to show, if this run still goes on then.
    engine::Ref<BaseMenuView> OpenPopup(const std::string& name, const std::shared_ptr<ConfirmParameters>& parameters,
                                        bool reportScreen, const engine::Callback<void()>& closed);

    /// This action as its own type, for callbacks that share it.
    template <class Action>
    std::shared_ptr<Action> Shared(this Action& self) {
        return std::static_pointer_cast<Action>(self.shared_from_this());
    }
    template <class... Argument>
    static void Listen(std::string_view event, const engine::Callback<void(Argument...)>& listener) {
        if (!Dispatcher::Instance().HasListener(event, listener)) Dispatcher::Instance().AddListener(event, listener);
    }
    template <class... Argument>
    static void StopListening(std::string_view event, const engine::Callback<void(Argument...)>& listener) {
        Dispatcher::Instance().RemoveListener(event, listener);
    }

    /// So many places behind the goal's current element, or before it; none where the script has none.
    static std::shared_ptr<ScriptElementVO> getNextElement(int skip);
    /// Empty without a recording.
    static std::string GetAudioUrl(const ScriptContentVO& content, bool speakerMale, bool addresseeMale);
    static std::string GetFaceAnimUrl(const ScriptContentVO& content, bool speakerMale, bool addresseeMale);
    /// A text with the recording of a line, and the face to it.
    static SubtitleVO Voiced(std::string text, const ScriptContentVO& line, bool speakerMale, bool addresseeMale,
                             std::shared_ptr<ActorVO> speaker);
    /// Reports a question's end: 1 for a right answer, 2 for a wrong one; anything else isn't reported.
    void LogComplete(int64_t value, const std::string& questionId, const std::string& answerId);

private:
    /// Which run this is, so that what an earlier one left waiting finds out.
    int run_ = 0;
    bool finished_ = false;
};

}  // namespace game
