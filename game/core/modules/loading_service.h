#pragma once

#include "engine/core/task.h"
#include "engine/render/texture.h"
#include "game/core/store/collections.h"

namespace game {

/// Events of the shared dispatcher, without payload.
struct LoadingScreenEvents {
    static constexpr std::string_view VISIBILITY_CHANGED = "Loading.VISIBILITY_CHANGED";
    static constexpr std::string_view BACKGROUND_CHANGED = "Loading.TEXTURE_CHANGED";
    static constexpr std::string_view HINT_CHANGED = "Loading.HINT_CHANGED";
    static constexpr std::string_view LEARN_ENGLISH_CHANGED = "Loading.LEARN_ENGLISH_CHANGED";
};

/// The loading screen's state. Shows and hides are counted, so that loads can overlap: the screen goes when the last
/// one who showed it hides it. Hiding more often than showing changes nothing.
///
/// Its progress is counted in tokens: whoever begins a load allocates them, and each finished step frees some.
class LoadingService {
public:
    using TexturePtr = std::shared_ptr<engine::Texture>;

    /// The store's key for whether the screen is shown.
    static constexpr std::string_view IS_LOADING = "runtime.loading";

    static LoadingService& Instance();
    void Begin();

    /// Shows it for a load of this name. An empty hint or background address leaves what was there.
    void SetDataAndShow(const std::string& screenName, const std::string& hint, const std::string& backgroundAddress);
    /// How long the screen is shown from here on is reported under this name.
    void SetScreenName(const std::string& screenName);
    void Show();
    void Hide();
    bool visible() const { return visible_; }

    const std::string& hint() const { return hint_; }
    void SetHint(const std::string& hint);

    /// None stands for the loading screen's own picture.
    const TexturePtr& background() const { return background_; }
    void background(TexturePtr texture);
    /// These are refused while the screen is hidden. A picture that has to be fetched appears when it has come.
    void SetBackground(const std::string& address);
    void SetBackground(TexturePtr texture);
    /// Gives all fetched pictures back. Refused while the screen is shown.
    void CleanupTextures();

    /// "Learn English" in a language, given by its English name in one word.
    const std::string& learnEnglish() const { return learnEnglish_; }
    void learnEnglish(const std::string& language);
    /// The same without telling anybody.
    void SetLearnEnglish(const std::string& language);

    /// Does nothing while tokens are allocated; `Clear` takes them away.
    void AllocateTokens(int count);
    void FreeToken(int count);
    static void FreeTokenS(int count) { Instance().FreeToken(count); }
    void Clear();
    /// 0 to 1; 1 only while the screen is hidden.
    float Progress() const;

    /// What `CleanupTextures` leaves as the background.
    TexturePtr defaultBackground;
    /// Whether the background fills the screen instead of being shown at 16:9.
    bool fitScreen = false;
    /// Seconds after which a load counts as long; 0 for never.
    float LongLoadThreshold = 0;

private:
    engine::Task<> FetchBackground(std::string address);
    void FinishTimings();

    /// Addresses that were asked for since the last clean-up.
    Set<std::string> downloads_;
    /// One entry for each request that was answered, to be released once.
    List<TexturePtr> images_;
    Set<std::string> timings_;
    int showHide_ = 0;
    int currentTokens_ = 0;
    int totalTokens_ = 0;
    std::string name_ = "loading";
    bool visible_ = false;
    TexturePtr background_;
    std::string hint_;
    std::string learnEnglish_;
};

}  // namespace game
