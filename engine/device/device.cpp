/*
 * Describes the machine to the game and hands web links to its desktop. `ConnectSystem` switches
 * the language, memory, model, network and key ring to what the system reports; before it,
 * `OpenLink` records a link without starting anything. Programs started for links are kept by
 * process id in `openers_`, and the ended ones are collected at the next link and in the
 * destructor.
 */
#include "engine/device/device.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>
#include <openssl/rand.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unicode/locid.h>
#include <unistd.h>

#include <cstring>
#include <memory>
#include <stdexcept>

#include "engine/core/format.h"
#include "engine/core/instances.h"
#include "engine/core/log.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"
#include "engine/text/query.h"
#include "engine/text/text.h"

namespace engine {

namespace {

constexpr char kIdentifierKey[] = "device.identifier";

/// A random one of the usual form.
std::string NewIdentifier() {
    unsigned char bytes[16];
    if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("no random numbers for a device identifier");
    // Sets the version and variant bits of a random UUID: 0xAB in byte 6 becomes 0x4B, and 0xFF in
    // byte 8 becomes 0xBF.
    bytes[6] = uint8_t((bytes[6] & 0x0F) | 0x40);
    bytes[8] = uint8_t((bytes[8] & 0x3F) | 0x80);
    std::string text;
    for (size_t i = 0; i < sizeof bytes; ++i) {
        // Hyphens before bytes 4, 6, 8 and 10 group the digits as 8-4-4-4-12, 36 characters in
        // all.
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        text += Format("{:02x}", bytes[i]);
    }
    return text;
}

Reachability SystemNetwork() {
    ifaddrs* list = nullptr;
    if (getifaddrs(&list) != 0) return Reachability::None;
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> held(list, freeifaddrs);
    Reachability best = Reachability::None;
    for (const ifaddrs* entry = list; entry; entry = entry->ifa_next) {
        constexpr unsigned kRunning = IFF_UP | IFF_RUNNING;
        if (!entry->ifa_addr || (entry->ifa_flags & kRunning) != kRunning || (entry->ifa_flags & IFF_LOOPBACK))
            continue;
        const int family = entry->ifa_addr->sa_family;
        if (family != AF_INET && family != AF_INET6) continue;
        // Every interface has a link-local address, connected or not.
        if (family == AF_INET6 &&
            IN6_IS_ADDR_LINKLOCAL(&reinterpret_cast<const sockaddr_in6*>(entry->ifa_addr)->sin6_addr))
            continue;
        const std::string_view name = entry->ifa_name;
        const bool carrier = name.starts_with("ww") || name.starts_with("ppp") || name.starts_with("rmnet");
        // Any other running interface wins at once, while a carrier is only remembered: `wwan0`
        // followed by `eth0` gives LocalArea, `wwan0` alone gives Carrier.
        if (!carrier) return Reachability::LocalArea;
        best = Reachability::Carrier;
    }
    return best;
}

std::string SystemLocale() {
    // The order is the POSIX precedence for messages, and a variable set to nothing counts as
    // unset.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && *value) return value;
    return {};
}

/// Starts a program with one argument, with no shell in between and none of the game's files open.
pid_t Start(const char* program, const std::string& argument) {
    posix_spawn_file_actions_t files;
    posix_spawnattr_t attributes;
    posix_spawn_file_actions_init(&files);
    posix_spawnattr_init(&attributes);
    posix_spawn_file_actions_addclosefrom_np(&files, 3);
    sigset_t none;
    // A child inherits the signal mask of the calling thread, so without an empty one, signals
    // blocked here would stay blocked there.
    sigemptyset(&none);
    posix_spawnattr_setsigmask(&attributes, &none);
    // A session of its own: the page outlives the game.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID | POSIX_SPAWN_SETSIGMASK);

    char* const arguments[] = {const_cast<char*>(program), const_cast<char*>(argument.c_str()), nullptr};
    pid_t child = 0;
    // The error is the return value, not `errno`; 0 is free to mean failure to the caller, since
    // no child has that process id.
    const int error = posix_spawnp(&child, program, &files, &attributes, arguments, environ);
    posix_spawn_file_actions_destroy(&files);
    posix_spawnattr_destroy(&attributes);
    if (error == 0) return child;
    Log::Warning("{} can't be started: {}", program, std::strerror(error));
    return 0;
}

}  // namespace

Device& Device::Instance() { return Single<Device>(); }

Device::~Device() { ReapOpeners(); }

std::string Device::LanguageFromLocale(std::string_view locale) {
    // Cuts encoding and modifier first: "de_DE.UTF-8" is read as "de_DE" and ends up as "de-DE".
    const icu::Locale given(std::string(locale.substr(0, locale.find_first_of(".@"))).c_str());
    const std::string code = given.getLanguage();
    if (code.empty() || code == "c" || code == "posix" || code == "root") return "en";
    if (code == "zh") {
        UErrorCode status = U_ZERO_ERROR;
        icu::Locale full = given;
        // Chinese is told apart by script, which a locale seldom names; the likely subtags supply
        // it, so "zh_TW" gives Hant and "zh_CN" gives Hans. A failure falls back to simplified.
        full.addLikelySubtags(status);
        return U_SUCCESS(status) && std::string_view(full.getScript()) == "Hant" ? "zh-Hant" : "zh-Hans";
    }
    return *given.getCountry() ? code + "-" + given.getCountry() : code;
}

std::string Device::LanguageName() const {
    // The region is dropped, so "pt-BR" is looked up as "pt" and gives "Portuguese"; without a
    // hyphen the whole text is the code.
    const std::string code = language.substr(0, language.find('-'));
    if (code == "zh") return language == "zh-Hant" ? "ChineseTraditional" : "ChineseSimplified";
    icu::UnicodeString name;
    icu::Locale(code.c_str()).getDisplayLanguage(icu::Locale::getEnglish(), name);
    return text::Replace(text::ToUtf8(std::u16string_view(name.getBuffer(), size_t(name.length()))), " ", "");
}

std::string Device::Identifier() {
    Preferences& preferences = Preferences::Instance();
    std::string identifier = preferences.GetText(kIdentifierKey);
    if (identifier.empty()) {
        identifier = NewIdentifier();
        preferences.SetText(kIdentifierKey, identifier);
        // Saved at once, so that the next start finds this identifier instead of making another.
        preferences.Save();
    }
    return identifier;
}

void Device::SetNetwork(Reachability reachability) {
    // Replaces whatever source was set before, the system's included; between this and
    // `ConnectSystem` the later call counts.
    network_ = [reachability] { return reachability; };
}

void Device::SetClipboardAccess(std::function<std::string()> read, std::function<void(const std::string&)> write) {
    readClipboard_ = std::move(read);
    writeClipboard_ = std::move(write);
}

bool Device::OpenLink(const std::string& address) {
    if (!text::IsWebAddress(address)) {
        Log::Warning("This is no web page to open: {}", address);
        return false;
    }
    openedLinks_.push_back(address);
    if (!isSystemConnected_) return true;
    ReapOpeners();
    const pid_t opener = Start("xdg-open", address);
    if (opener) openers_.push_back(opener);
    return opener != 0;
}

void Device::ReapOpeners() {
    // With `WNOHANG`, 0 means still running, and that one stays. An ended child is collected by
    // the call itself, and -1, for one that can't be waited for, removes the entry too.
    std::erase_if(openers_, [](pid_t opener) { return waitpid(opener, nullptr, WNOHANG) != 0; });
}

void Device::ConnectSystem() {
    isSystemConnected_ = true;
    language = LanguageFromLocale(SystemLocale());
    // Multiplies in 64 bits before shifting bytes down to megabytes: 4194304 pages of 4096 bytes
    // give 16384.
    memoryMegabytes = int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20);
    const std::string product = text::Trim(Files::Read("/sys/devices/virtual/dmi/id/product_name").value_or(""));
    model = product.empty() ? "PC" : product;
    network_ = SystemNetwork;
    Secrets::Instance().SetKeyRing(SystemKeyRing());
}

}  // namespace engine
