#pragma once

#include "game/core/console/shell_command.h"

/// Commands that change the player's settings and account, for buttons, content, push messages and the console. The
/// tables of the start-up and of the menus name them.
namespace game {

/// "TEST SEGMENT": from the next start on, the device is in that segment of an A/B test.
class ForceABTestCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// "TEST"
class DontForceABTestCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// Forgets all segments, forced and chosen.
class ResetForceABTestCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

/// "HOUR MINUTES am|pm"
class SetDailyReminderCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class ClearDailyReminderCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// "ACTIVITY true|false": goes there on the map, and opens it. Runs until the map is there.
class SetSkillLevelCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// "LANGUAGE"
class ChooseNativeLanguageCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// "true" for male, "false" for female; or a word, which is female when it begins with "f".
class SetGenderCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

/// "WORD WORD …": they count as learned.
class AddWordsToMeterCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class PublishWordMeterListCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

class SignOutCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
/// Asks before it signs out.
class InitializeLogoutCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class RegisterCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class ManageAccountCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class RecoveryCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class MailListCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class TermsOfUseCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};
class PrivacyPolicyCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

/// Lifts all locks of the game, or sets them again. For testers.
void ToggleUnlockAll();
class UnlockAllCommand : public ShellCommand {
    void Exec(const std::vector<std::string>& args) override;
};

}  // namespace game
