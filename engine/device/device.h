#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <sys/types.h>
#include <vector>

namespace engine {

enum class Platform { Android, Ios, Windows, MacOs, Linux };

/// How the device reaches other networks. It says nothing about whether a server answers.
enum class Reachability { None, Carrier, LocalArea };

/// What the device is and what it does for the game. Its facts are plain members, and tests set any. Until a window's
/// host calls `ConnectSystem` it is a device in memory that only records what it is asked, so no test touches the
/// machine.
class Device {
public:
    static Device& Instance();
    Device() = default;
    Device(const Device&) = delete;
    ~Device();

    Platform platform = Platform::Linux;
    /// A phone or a tablet: it has a touch screen, and neither mouse nor keyboard.
    bool IsHandheld() const { return platform == Platform::Android || platform == Platform::Ios; }
    std::string model = "Bramble";
    int memoryMegabytes = 4096;
    /// As in "en", "pt-BR", "zh-Hant".
    std::string language = "en";
    /// By the platform; the product's name is what players read.
    std::string applicationId = "org.bramble.game";
    std::string productName = "Bramblewick";

    /// The system language's English name in one word: "English", "ChineseSimplified", "ChineseTraditional".
    std::string LanguageName() const;
    /// Made at first use and kept with the preferences: 36 characters, hexadecimal digits and hyphens.
    std::string Identifier();

    Reachability Network() const { return network_(); }
    void SetNetwork(Reachability reachability);

    std::string Clipboard() const { return readClipboard_(); }
    void SetClipboard(const std::string& text) { writeClipboard_(text); }
    /// The host's clipboard in place of the one in memory.
    void SetClipboardAccess(std::function<std::string()> read, std::function<void(const std::string&)> write);

    /// In the system's browser. False, and logged, for anything but an absolute http or https address.
    bool OpenLink(const std::string& address);
    const std::vector<std::string>& OpenedLinks() const { return openedLinks_; }

    /// Takes the facts, the network and the opening of links from the system, and keeps secrets in its key ring.
    void ConnectSystem();
    bool IsSystemConnected() const { return isSystemConnected_; }

    /// From names such as "pt_BR.UTF-8"; "en" for none and for "C".
    static std::string LanguageFromLocale(std::string_view locale);

private:
    void ReapOpeners();

    std::function<Reachability()> network_ = [] { return Reachability::LocalArea; };
    std::string clipboard_;
    std::function<std::string()> readClipboard_ = [this] { return clipboard_; };
    std::function<void(const std::string&)> writeClipboard_ = [this](const std::string& text) { clipboard_ = text; };
    std::vector<std::string> openedLinks_;
    std::vector<pid_t> openers_;
    bool isSystemConnected_ = false;
};

}  // namespace engine
