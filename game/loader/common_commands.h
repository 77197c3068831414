#pragma once

#include "game/core/console/shell_command.h"

/// Commands for every shell, whatever part of the game has the focus. `dev_commands.h` gives them their names.
namespace game {

// Modules, by name.
class RemoveModuleCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class FocusModuleCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

// The store.
/// "KEY". What lets somebody into the player's account is not shown.
class PrintVarCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// "KEY TEXT"
class SetVarCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// "PREFIX": the keys that begin with it.
class DirCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

class TimerDumpCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class ResetSavedDataCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// "COUNT RESOURCE"
class GrantResourceCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

/// "SECONDS": runs so long.
class WaitTime : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// "SHEET": runs until the patch for the native language is applied, or has failed.
class ApplyPatchCommand : public ShellCommand {
public:
    void FinishApplyPatch(const std::string& sheet);

private:
    void Exec(const std::vector<std::string>& args) override;
};

/// "FILE"
class VideoCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class IntroVideoCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// "ADDRESS", or the key that holds it.
class OpenURLCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class ClearBrowserCacheCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// "WORD WORD …"
class ClipboardCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class ClosePopupShellCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

/// Opens the store's page.
class ReviewCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// Sends the feedback that the player has written.
class ReviewDivertCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

}  // namespace game
