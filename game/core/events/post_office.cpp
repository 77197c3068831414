/*
 * Keeps command lines in `Globals`, one list for each address, until they are asked for. `Process`
 * takes them out and queues them in a shell, which stays in `shells_` while it works; its
 * `FINISHED` event leads to `ShellFinished`, which forgets the shell and calls the waiting
 * handlers.
 */
#include "game/core/events/post_office.h"

#include "engine/core/instances.h"

namespace game {

using engine::Bind;

namespace {
// The mailbox "map" becomes "postoffice.map", apart from other globals.
std::string KeyOf(std::string_view address) { return std::string("postoffice.").append(address); }
}  // namespace

PostOffice& PostOffice::Instance() { return engine::Single<PostOffice>(); }

void PostOffice::Post(std::string_view address, std::string line) {
    const std::string key = KeyOf(address);
    const auto lines = Globals::Instance().Get<List<std::string>>(key);
    lines->push_back(std::move(line));
    Globals::Instance().Set(key, lines);
}

std::shared_ptr<List<std::string>> PostOffice::Get(std::string_view address) {
    const std::string key = KeyOf(address);
    const auto lines = Globals::Instance().Get<List<std::string>>(key);
    // Puts in a new list instead of clearing the old one, which goes to the caller.
    Globals::Instance().Set(key, Share(List<std::string>()));
    return lines;
}

void PostOffice::Process(std::string_view address, engine::Callback<void()> handler) {
    const auto lines = Get(address);
    const auto running = shells_.find(address);
    if (lines->empty()) {
        if (running == shells_.end())
            handler();
        else if (handler && !shellFinishedCallback_.Has(handler))
            shellFinishedCallback_.Add(std::move(handler));
        return;
    }
    // A shell that still runs gets the new lines too, and keeps the listener it was given when it
    // was made.
    const auto shell = running == shells_.end() ? Shell::New() : running->second;
    if (running == shells_.end()) {
        shells_.emplace(address, shell);
        shell->GoodDispatcher.AddListener(Shell::FINISHED, Bind<&PostOffice::ShellFinished>(this));
    }
    if (handler) shellFinishedCallback_.Add(std::move(handler));
    for (const std::string& line : *lines) shell->Queue(line);
    // Lines that went on to another mailbox leave nothing that would finish.
    if (!shell->HasWork()) ShellFinished(shell);
}

void PostOffice::ShellFinished(const std::shared_ptr<Shell>& shell) {
    // The handlers are taken out and the shell is forgotten before they run, so one that calls
    // `Process` again begins a new round.
    const Listeners<> handlers = std::exchange(shellFinishedCallback_, {});
    shell->GoodDispatcher.RemoveListener(Shell::FINISHED, Bind<&PostOffice::ShellFinished>(this));
    std::erase_if(shells_, [&](const auto& entry) { return entry.second == shell; });
    handlers();
}

}  // namespace game
