/*
 * Holds the state behind the loading screen and passes changes on through events, the store and
 * analytics. Show and Hide keep a count, and its first step up and last step down change what the
 * player sees. Backgrounds are fetched by tasks that run beside this: downloads_ keeps the order
 * of requests, images_ what must be given back, and CleanupTextures empties both once the screen
 * is hidden.
 */
#include "game/core/modules/loading_service.h"

#include <algorithm>

#include "engine/core/instances.h"
#include "engine/device/device.h"
#include "engine/text/text.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/timing_service.h"
#include "game/core/i_analytics_service.h"
#include "game/core/i_texture_pool.h"
#include "game/core/store/provided.h"

namespace game {

using engine::Log;

namespace {

constexpr char kLearnEnglish[] = "Learn English";
// Keys are in lower case, because SetLearnEnglish lowers the name before it searches here.
constexpr std::pair<std::string_view, std::string_view> kCaptions[] = {
    {"arabic", "اللغة العربية"},
    {"chinesesimplified", "学习英语"},
    {"chinese", "学习英语"},
    {"chinesetraditional", "學習英語"},
    {"french", "Apprendre l’anglais"},
    {"german", "Englisch lernen"},
    {"italian", "Impara l'inglese"},
    {"japanese", "英語を学ぶ"},
    {"korean", "영어 배우기"},
    {"portuguese", "Aprenda inglês"},
    {"russian", "Изучайте английский язык"},
    {"spanish", "Aprende inglés"},
    {"turkish", "İngilizce Öğrenin"},
    {"vietnamese", "Học Tiếng Anh"},
    {"english", kLearnEnglish},
    {"burmese", "အင်္ဂလိပ်စာ လေ့လာပါ"},
};

void Tell(std::string_view event) { Dispatcher::Instance().Dispatch(event); }

}  // namespace

LoadingService& LoadingService::Instance() { return engine::Single<LoadingService>(); }

void LoadingService::Begin() { SetLearnEnglish(engine::Device::Instance().LanguageName()); }

void LoadingService::SetDataAndShow(const std::string& screenName, const std::string& hint,
                                    const std::string& backgroundAddress) {
    // The name comes before Show, which logs the screen under it.
    SetScreenName(screenName);
    // Must come before SetBackground, which refuses an address while the screen is hidden.
    Show();
    if (!hint.empty()) SetHint(hint);
    if (!backgroundAddress.empty()) SetBackground(backgroundAddress);
}

void LoadingService::SetScreenName(const std::string& screenName) {
    name_ = screenName;
    // A name that is already being timed keeps its first start, so overlapping loads of one name
    // give one timing.
    if (timings_.Add(screenName)) TimingService::Instance().Start(screenName);
}

void LoadingService::Show() {
    // After two calls of Show the count is 2; one Hide leaves 1 and the screen stays.
    if (showHide_++ > 0) return;
    visible_ = true;
    // Flag and store are set before the event, so that listeners find the new state.
    Globals::Instance().Set(IS_LOADING, true);
    Tell(LoadingScreenEvents::VISIBILITY_CHANGED);
    Provided<IAnalyticsService>::Instance().LogScreen("L_" + name_);
}

void LoadingService::Hide() {
    // The test for 0 comes first and keeps the count from falling below it.
    if (showHide_ == 0 || --showHide_ > 0) return;
    visible_ = false;
    Globals::Instance().Set(IS_LOADING, false);
    FinishTimings();
    Tell(LoadingScreenEvents::VISIBILITY_CHANGED);
}

void LoadingService::FinishTimings() {
    // A later Show without a name of its own is then logged as "L_loading".
    name_ = "loading";
    TimingService& timing = TimingService::Instance();
    // The set is emptied first, so the next load can time the same names anew.
    for (const std::string& name : std::exchange(timings_, {})) {
        timing.Stop(name);
        const double seconds = timing.GetElapsedTime(name);
        // Reported in milliseconds: 1.5 seconds become 1500.
        if (seconds > 0)
            Provided<IAnalyticsService>::Instance().LogTiming("LOADING", int64_t(seconds * 1000), "LOADING_SCREEN",
                                                              name);
    }
}

void LoadingService::SetHint(const std::string& hint) {
    hint_ = hint;
    Tell(LoadingScreenEvents::HINT_CHANGED);
}

void LoadingService::background(TexturePtr texture) {
    background_ = std::move(texture);
    Tell(LoadingScreenEvents::BACKGROUND_CHANGED);
}

void LoadingService::SetBackground(const std::string& address) {
    if (!visible_) return Log::Warning("IGNORED!!!! Setting the background url when the loading screen is not open.");
    // Taking the address out and adding it again moves it to the end: requests for A, B and A
    // leave B, A, so A is the one shown.
    downloads_.Remove(address);
    downloads_.Add(address);
    FetchBackground(address).Drop();
}

// The address is taken by value, since the task goes on after the caller has returned.
engine::Task<> LoadingService::FetchBackground(std::string address) {
    const TexturePtr texture = co_await Provided<ITexturePool>::Instance().GetTexture(address);
    // It may come when its screen is long gone.
    if (!downloads_.Has(address)) {
        // CleanupTextures has already run and won't see this picture, so it is given back here.
        if (texture) Provided<ITexturePool>::Instance().Release(texture);
        co_return;
    }
    // Kept even when it isn't shown, so that CleanupTextures releases it.
    if (texture) images_.push_back(texture);
    // The one asked for last stays.
    if (*std::prev(downloads_.end()) == address) background(texture);
}

void LoadingService::SetBackground(TexturePtr texture) {
    if (!visible_) return Log::Warning("Cannot set the background when screen is not visible");
    // None that is still on its way comes in its place.
    downloads_.Remove("");
    // As the last entry this keeps a pending fetch from replacing the texture, though its picture
    // is still stored for release.
    downloads_.Add("");
    background(std::move(texture));
}

void LoadingService::CleanupTextures() {
    if (visible_) return Log::Warning("Can't cleanup textures while loading screen is visible.");
    // The default goes in before the fetched pictures are released, so the background isn't left
    // on one of them.
    background(defaultBackground);
    for (const TexturePtr& image : std::exchange(images_, {})) Provided<ITexturePool>::Instance().Release(image);
    // A fetch still under way finds its address gone and gives its picture back.
    downloads_.clear();
    fitScreen = false;
}

void LoadingService::learnEnglish(const std::string& language) {
    SetLearnEnglish(language);
    Tell(LoadingScreenEvents::LEARN_ENGLISH_CHANGED);
}

void LoadingService::SetLearnEnglish(const std::string& language) {
    const std::string name = language.empty() ? "english" : engine::text::Lower(language);
    const auto caption = std::ranges::find(kCaptions, name, &std::pair<std::string_view, std::string_view>::first);
    if (caption == std::end(kCaptions)) Log::Warning("\"Learn English\" not translated for {}", name);
    learnEnglish_ = caption == std::end(kCaptions) ? kLearnEnglish : engine::text::ToDisplayOrder(caption->second);
}

void LoadingService::AllocateTokens(int count) {
    // The first allocation counts until Clear; overlapping loads don't add to it.
    if (totalTokens_ == 0) totalTokens_ = count;
}

void LoadingService::FreeToken(int count) { currentTokens_ = std::min(totalTokens_, currentTokens_ + count); }

void LoadingService::Clear() { currentTokens_ = totalTokens_ = 0; }

// The 1 added avoids a division by 0 and keeps a visible screen below full: 4 of 4 tokens freed
// give 4 / 5 = 0.8.
float LoadingService::Progress() const { return visible_ ? float(currentTokens_) / float(totalTokens_ + 1) : 1; }

}  // namespace game
