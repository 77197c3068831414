/*
 * Reads the table of languages, publishes it in the store and brings texts and content into the
 * player's language. The choice itself isn't kept here: it is read from the store each time, so it
 * has to be written before texts are redirected or content is applied. Content may arrive at once
 * or later, and both ways end in OnContentApplied, which tells listeners and whoever waits. The
 * lookups find nothing until Init has run. A separate part wraps Arabic text for a label and puts
 * it in display order, since lines must be broken before their letters are reordered.
 */
#include "game/content/language_service.h"

#include "engine/assets/resources.h"
#include "engine/core/fields.h"
#include "engine/core/instances.h"
#include "engine/text/regex.h"
#include "engine/text/text.h"
#include "engine/widgets/bitmap_font.h"
#include "engine/widgets/label.h"
#include "game/content/variations/variation_service.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/event_timer_service.h"
#include "game/core/i_analytics_service.h"
#include "game/core/i_game_config_model.h"
#include "game/core/modules/loading_service.h"
#include "game/core/store/provided.h"
#include "game/core/store/redirect.h"

namespace game {

namespace {
constexpr std::string_view kNativeLanguage = "prefs.nativeLanguage";
// Serves both as the key of the table itself and as the beginning of the keys of its texts.
constexpr std::string_view kStrings = "sheet.strings";
constexpr std::string_view kResetState = "runtime.reset_language.state";
constexpr double kResetSeconds = 2;

/// A row of the table.
struct LanguageData {
    std::string id, name, code, englishName, displayName, customFont, fontType, displayText;
    bool rtl = false;

    static constexpr auto Fields() {
        return ListFields(
            engine::Field("id", &LanguageData::id), engine::Field("name", &LanguageData::name),
            engine::Field("code", &LanguageData::code), engine::Field("englishName", &LanguageData::englishName),
            engine::Field("displayName", &LanguageData::displayName), engine::Field("rtl", &LanguageData::rtl),
            engine::Field("customFont", &LanguageData::customFont), engine::Field("fontType", &LanguageData::fontType),
            engine::Field("displayText", &LanguageData::displayText));
    }
};

// A "bmf" font is taken from the BitmapFont of a template, any other is loaded directly. A missing
// template throws, while one without a BitmapFont gives null.
std::shared_ptr<engine::Font> LoadFont(const LanguageData& data) {
    const std::string path = "Fonts/" + data.customFont;
    if (data.fontType != "bmf") return engine::Resources::Instance().LoadFont(path);
    const auto painted = engine::Resources::Instance().LoadTemplate(path);
    if (!painted) throw std::runtime_error("there is no font " + path);
    const auto* font = painted->Original().Get<engine::BitmapFont>();
    return font ? font->GetFont() : nullptr;
}

// Hebrew lies outside these ranges, so HandleText returns purely Hebrew text unchanged. The last
// range ends before 0xFEFF, the byte order mark.
bool IsArabic(char32_t c) {
    return (c >= 0x0600 && c <= 0x06FF) || (c >= 0x0750 && c <= 0x077F) || (c >= 0xFB50 && c <= 0xFC3F) ||
           (c >= 0xFE70 && c <= 0xFEFC);
}

/// As they are written, with the white space that ends them.
using Lines = std::vector<std::string>;

/// The lines of each paragraph.
std::vector<Lines> Wrapped(const std::string& text, int maxCharactersInLine) {
    std::optional<engine::Regex> line;
    // For a limit of 20 the pattern is ".{0,20}(\s+|$)": up to 20 characters, then all white space
    // behind them, which doesn't count towards the limit. A longer word isn't cut, because its
    // beginning matches nowhere and is copied along unchanged.
    if (maxCharactersInLine > 0)
        line.emplace(engine::Format(".{{0,{}}}(\\s+|$)", maxCharactersInLine), engine::Regex::Multiline);
    std::vector<Lines> paragraphs;
    for (const std::string& paragraph : engine::text::Split(text, "\n")) {
        Lines& lines = paragraphs.emplace_back();
        if (paragraph.empty() || !line) {
            lines.push_back(paragraph);
            continue;
        }
        // Lengths are counted in UTF-16 units. A character of two is measured as two letters.
        const std::u16string units = engine::text::ToUtf16(paragraph);
        std::u16string measured = units;
        // With each half of a surrogate pair replaced by a letter, the pattern counts UTF-16
        // units, and the lengths of its parts can be used on the original units. Breaks come only
        // after white space or at the end, so no pair is torn apart.
        std::ranges::replace_if(measured, [](char16_t unit) { return unit >= 0xD800 && unit < 0xE000; }, u'x');
        std::string broken = line->Replace(engine::text::ToUtf8(measured), "$0\n");
        // The pattern can also match the empty rest at the end, which adds a second line break.
        // With a limit of 3, "ab cd" becomes "ab \ncd\n\n" and is cut to "ab \ncd".
        if (broken.ends_with("\n\n")) broken.resize(broken.size() - 2);
        size_t begin = 0;
        for (const std::string& part : engine::text::Split(broken, "\n")) {
            // The parts "ab " and "cd" take units 0 to 2 and 3 to 4. White space stays with its
            // line, and Fitting relies on that.
            const size_t length = engine::text::Utf16Length(part);
            lines.push_back(engine::text::ToUtf8(std::u16string_view(units).substr(begin, length)));
            begin += length;
        }
    }
    return paragraphs;
}

std::string InDisplayOrder(const std::vector<Lines>& paragraphs) {
    Lines drawn;
    // Paragraphs are reordered one by one, so that the lines of one don't influence the direction
    // of another.
    for (const Lines& lines : paragraphs)
        std::ranges::copy(engine::text::ToDisplayOrder(lines), std::back_inserter(drawn));
    return engine::text::Join(drawn, "\n");
}

/// Tells what goes on one line of a label, without touching the label.
class Measure {
public:
    explicit Measure(engine::Label& label) : font_(label.GetFont()) {
        const int width = label.Width(), height = label.Height();
        style_ = label.Style();
        style_.width = float(width);
        style_.height = float(height);
        style_.maxLines = 0;
        if (style_.overflow != engine::TextOverflow::ResizeHeight || label.MostHeight() <= 0) return;
        // It will shrink once it is so high, and has longer lines then.
        style_.overflow = engine::TextOverflow::Shrink;
        style_.height = float(label.MostHeight());
    }

    // A label that grows with its text sets no width to break lines at.
    bool IsBounded() const { return style_.overflow != engine::TextOverflow::Resize; }
    /// The whole text may be set smaller to fit; its lines are then longer.
    void TakeSizeFor(const std::string& text) {
        // The size has to be worked out before UseLines, which overwrites the height and the
        // overflow mode that this layout depends on.
        style_.size = engine::TextLayout(text, font_.get(), style_).size;
        UseLines();
    }
    void UseLines() {
        style_.height = 0;
        style_.overflow = engine::TextOverflow::Clamp;
    }
    bool IsOneLine(const std::string& text) const {
        // Text that is laid out in no line at all counts as fitting.
        return engine::TextLayout(text, font_.get(), style_).lines.size() <= 1;
    }

    /// How many letters with a space each go on a line; none when it takes a hundred.
    std::optional<int> LettersInLine() const {
        constexpr int kMost = 100;
        const auto fits = [&](int count) {
            std::string units;
            for (int i = 0; i < count; ++i) units += "ﻲ ";
            return IsOneLine(units);
        };
        if (fits(kMost)) return std::nullopt;
        int most = 0;
        // Halves the gap between a count that fits, or 0, and one that doesn't. If 30 fit, it
        // tries 50, 25, 37, 31, 28, 29 and 30, and stops with 30 and 31 side by side. The result
        // is 0 when not even one fits.
        for (int tooMany = kMost; tooMany - most > 1;) {
            const int middle = (most + tooMany) / 2;
            (fits(middle) ? most : tooMany) = middle;
        }
        return most;
    }

    /// Breaks a paragraph's lines where the label would, but from their beginning. What is left over goes on with the
    /// next one.
    Lines Fitting(const Lines& wrapped) const {
        Lines lines;
        std::string leftOver;
        const auto fits = [&](const std::string& line) {
            const auto drawn = [&, before = lines.empty() ? "" : lines.back()](const char* behind) {
                // The line is reordered between its neighbours, as they can influence it, and the
                // middle one of the three results is taken. The line before is the last one
                // finished, so it is looked up anew for each test.
                return engine::text::ToDisplayOrder(Lines{before, line, behind})[1];
            };
            // What comes next decides at which end an English sentence has its marks.
            const std::string beforeArabic = drawn("ا"), beforeEnglish = drawn("a");
            return IsOneLine(beforeArabic) && (beforeEnglish == beforeArabic || IsOneLine(beforeEnglish));
        };
        for (const std::string& part : wrapped) {
            // Say two words fit on a line and the wrapped lines are "aa bb cc " and "dd". The
            // first yields "aa bb" and leaves "cc " over, which then makes "cc dd" with the
            // second.
            const std::string line = std::exchange(leftOver, {}) + part;
            if (fits(line)) {
                lines.push_back(line);
                continue;
            }
            std::string fitting;
            for (const std::string& word : engine::text::Split(line, " ", engine::text::Empty::Drop)) {
                const std::string longer = fitting.empty() ? word : fitting + " " + word;
                // A first word is taken without a test, so one that is too wide gets a line of its
                // own and no empty line arises.
                if (!fitting.empty() && !fits(longer))
                    lines.push_back(std::exchange(fitting, word));
                else
                    fitting = longer;
            }
            // A space at the end means that the paragraph may go on, so the rest waits for the
            // next part. Otherwise it is finished as a line here.
            if (part.ends_with(' '))
                leftOver = fitting + " ";
            else
                lines.push_back(fitting);
        }
        if (!leftOver.empty()) lines.push_back(leftOver);
        return lines;
    }

private:
    std::shared_ptr<engine::Font> font_;
    engine::TextStyle style_;
};
}  // namespace

LanguageService& LanguageService::Instance() { return engine::Single<LanguageService>(); }

void LanguageService::Begin() {
    // The variable is given a function that uses this object, which therefore has to outlive it.
    Globals::Instance().Set("language.native.code",
                            Globals::CompositeVariable::Of([this] { return engine::Value(GetCurrentLanguageCode()); }));
}

void LanguageService::Init() {
    if (initialized_) return;
    initialized_ = true;
    const auto table = engine::Resources::Instance().LoadText("language_data");
    if (!table) throw std::runtime_error("there is no table language_data");
    Globals& globals = Globals::Instance();
    for (const auto& data : engine::FromJson<std::vector<LanguageData>>(engine::Json::Parse(*table))) {
        // Codes are compared in lower case, while the entry keeps its spelling for the keys in the
        // store. Ids are stored as the table has them, but Find looks for them in lower case, so
        // the table has to write them that way.
        const std::string code = engine::text::Lower(data.code);
        // The first entry wins, and nothing of a later one with the same id or code reaches the
        // store.
        if (languages_.contains(data.id) || languagesByCode_.contains(code)) {
            engine::Log::Error("language_data has two languages {} or {}", data.id, data.code);
            continue;
        }
        Language language{data.code, data.name,        data.englishName, data.displayName,
                          data.rtl,  data.displayText, nullptr,          {}};
        if (!data.customFont.empty()) {
            language.customFont = LoadFont(data);
            language.fontType = data.fontType == "bmf" ? "bmf" : "ttf";
        }
        const std::string root = "languages." + data.code + ".";
        globals.Set(root + "id", data.id);
        globals.Set(root + "code", language.code);
        globals.Set(root + "name", language.name);
        globals.Set(root + "englishName", language.englishName);
        globals.Set(root + "displayName", language.displayName);
        globals.Set(root + "isRightToLeft", language.isRightToLeft);
        globals.Set(root + "displayText", language.displayText);
        globals.Set(root + "fontType", language.fontType.empty() ? engine::Value() : engine::Value(language.fontType));
        globals.Set(root + "font", language.customFont);
        // The pointer stays valid when the map grows, because an unordered_map doesn't move its
        // elements. Removing an entry from languages_ would leave it dangling. The language is
        // moved from here, so the store has to be filled before.
        languagesByCode_.emplace(code, &languages_.emplace(data.id, std::move(language)).first->second);
        supportedLanguages_.Add(data.id);
    }
}

const Language* LanguageService::Find(const std::string& id) const {
    const auto found = languages_.find(engine::text::Lower(id));
    return found == languages_.end() ? nullptr : &found->second;
}

std::string LanguageService::language() const { return Globals::Instance().Get<std::string>(kNativeLanguage); }

void LanguageService::language(const std::string& id) {
    if (!NativeLanguageSupport(id))
        return engine::Log::Error("LanguageService: Tried to set language to unsupported language - {}", id);
    // This only hands over the choice. Unlike SetLanguage, it neither redirects texts nor applies
    // content itself.
    Provided<IGameConfigModel>::Instance().SetNativeLanguage(engine::text::Lower(id));
}

bool LanguageService::NativeLanguageSupport(const std::string& id) const {
    return supportedLanguages_.Has(engine::text::Lower(id));
}

void LanguageService::SetSupportedLanguages(const List<std::string>& ids) {
    // The check below needs the table. The list itself isn't kept: it only leads to warnings, for
    // instance for "de" after "DE".
    Init();
    Set<std::string> listed;
    for (const std::string& id : ids) {
        const std::string lower = engine::text::Lower(id);
        if (listed.Has(lower))
            engine::Log::Warning("LanguageService: Duplicate language found - {}", id);
        else if (!Find(id))
            engine::Log::Warning("LanguageService: Language data not found for {}", id);
        listed.Add(lower);
    }
}

void LanguageService::SetLanguage(const std::string& id) {
    // This has to come first, as the steps below ask language() and not the parameter.
    Provided<IGameConfigModel>::Instance().SetNativeLanguage(id);
    RedirectStrings();
    ApplyContent();
    Provided<IAnalyticsService>::Instance().UpdateUser("LANGUAGE", language());
}

void LanguageService::ApplyLanguage(const std::string&, engine::Callback<void()> callback) {
    if (callback) finished_.Add(std::move(callback));
    // Set, like the callback, before content is applied, because OnContentApplied may run before
    // ApplyContent returns.
    isAwaited_ = true;
    RedirectStrings();
    ApplyContent();
}

void LanguageService::ApplyContent() {
    VariationService& variations = VariationService::Instance();
    // They stay chosen, and once more of the same would only be merged once more.
    if (variations.variationDefinition() && patched_ != language()) {
        patched_ = language();
        variations.SetNativePatches(language());
    }
    // Nobody reports that nothing was applied.
    if (variations.GetNativePatches(language()).empty()) return OnContentApplied();
    // A second call for the language under way stops here, and the end of the first reports for
    // both. The name is stored before the patches are applied, because OnContentApplied may clear
    // it during that call. Stored afterwards, it would stay and block later calls.
    if (std::exchange(applying_, language()) == language()) return;
    // Once given, it is called after each batch.
    variations.ApplyNativePatches(language(), std::exchange(isTold_, true)
                                                  ? engine::Callback<void()>()
                                                  : engine::Bind<&LanguageService::OnContentApplied>(this));
}

void LanguageService::OnContentApplied() {
    // Cleared before anyone is told, so that a listener can have the same language applied again.
    applying_.clear();
    Dispatcher::Instance().Dispatch(LanguageEvent::APPLIED);
    // Listeners hear of every batch, but the loading screen and the callbacks wait for
    // ApplyLanguage. The flag falls before they run, so one that is set anew by a callback isn't
    // lost.
    if (!std::exchange(isAwaited_, false)) return;
    LoadingService::Instance().Hide();
    finished_();
}

void LanguageService::RedirectStrings() {
    Globals& globals = Globals::Instance();
    // A table counts as new when it is another object, whatever it contains. When the store has no
    // list, the last one stays in use. Both members change together, since the loop below uses one
    // index for the two.
    if (const auto table = globals.Get<List<std::string>>(kStrings); !table->empty() && table != strings_) {
        strings_ = table;
        texts_.assign(table->size(), nullptr);
    }
    // Content puts the ids of its own texts in their place. Those have one language only.
    const auto ofContent = globals.Get<Set<std::string>>(kStrings);
    const std::string code = GetCurrentLanguageCode();
    std::string key(kStrings);
    key += '.';
    const size_t root = key.size();
    for (size_t i = 0; i < texts_.size(); ++i) {
        const std::string& id = (*strings_)[i];
        if (!ofContent->empty() && ofContent->Has(id)) continue;
        // With id "hello" and code "de" the key is "sheet.strings.hello.de". Cutting off the code
        // and adding "text" gives "sheet.strings.hello.text", the name under which the text is
        // shown. The buffer is reused, and everything behind the common root is replaced each
        // time.
        key.replace(root, key.npos, id).append(".").append(code);
        // A redirect that exists is turned to the new key. One is created only where there is none
        // yet or where Follow returns false.
        if (!texts_[i] || !texts_[i]->Follow(key))
            texts_[i] = Redirect::Create(key, key.substr(0, key.size() - code.size()) + "text");
    }
}

std::string LanguageService::GetCurrentLanguageCode() const { return ConvertSysLanguageToName(language()); }

std::string LanguageService::ConvertSysLanguageToName(const std::string& id) const {
    const Language* found = Find(id);
    return found ? found->code : std::string();
}

std::shared_ptr<engine::Font> LanguageService::GetFontForCurrentLanguage() const {
    const Language* found = Find(language());
    return found ? found->customFont : nullptr;
}

std::shared_ptr<engine::Font> LanguageService::GetFontForLanguageCode(const std::string& code) const {
    // Searches by code, such as the one in the store's keys, and not by id as Find does.
    const auto found = languagesByCode_.find(engine::text::Lower(code));
    return found == languagesByCode_.end() ? nullptr : found->second->customFont;
}

std::string LanguageService::GetFontTypeForCurrentLanguage() const {
    const Language* found = Find(language());
    return found ? found->fontType : "ttf";
}

int LanguageService::GetAlignment(const std::string& id) const {
    // An unknown id counts as written from left to right.
    const auto found = languages_.find(id);
    const bool isRightToLeft = found != languages_.end() && found->second.isRightToLeft;
    return int(isRightToLeft ? engine::TextAlignment::Right : engine::TextAlignment::Left);
}

void LanguageService::ResetLanguage() {
    // Set before the language is emptied, so whoever finds no language there finds the state
    // "WAITING" already.
    Globals::Instance().Set(kResetState, "WAITING");
    Globals::Instance().Set(kNativeLanguage, "");
    EventTimerService::RunOnce(engine::Bind<&LanguageService::OnResetOver>(this), kResetSeconds);
}
void LanguageService::OnResetOver() { Globals::Instance().Set(kResetState, "READY"); }

bool LanguageService::HasArabicCharacters(std::string_view text) const {
    // In UTF-8 these letters begin with 0xD8 or more; most texts have none.
    const auto isHigh = [](char c) { return uint8_t(c) >= 0xD8; };
    // The quick look at the bytes spares most texts the conversion. "é" begins with 0xC3 and is
    // out at once, while "中" begins with 0xE4 and is ruled out only by IsArabic. The cast matters
    // where char is signed, as such bytes would be negative there.
    return std::ranges::any_of(text, isHigh) && std::ranges::any_of(engine::text::ToUtf32(text), IsArabic);
}

std::string LanguageService::ApplyRTLfix(const std::string& text, int maxCharactersInLine) const {
    return InDisplayOrder(Wrapped(text, maxCharactersInLine));
}

std::string LanguageService::HandleText(const std::string& text, engine::Label& label, int maxCharactersInLine,
                                        float multiplier) {
    if (!HasArabicCharacters(text)) return text;
    // Only left alignment is turned round; a centred label stays as it is. The change isn't undone
    // for a later text without Arabic letters.
    if (label.Alignment() == engine::TextAlignment::Left) label.SetAlignment(engine::TextAlignment::Right);

    Measure measure(label);
    if (!measure.IsBounded()) return ApplyRTLfix(text, maxCharactersInLine);
    if (maxCharactersInLine < 0) {
        // Works on a copy, because TakeSizeFor still needs the label's own height and overflow
        // mode.
        Measure lines = measure;
        lines.UseLines();
        const auto letters = multiplier > 0 ? lines.LettersInLine() : std::nullopt;
        // With 30 letters on a line and a multiplier of 1.5, lines are wrapped after 45
        // characters. A result of 0 means no wrapping by count, and then Fitting alone breaks the
        // lines.
        maxCharactersInLine = letters ? int(float(*letters) * multiplier) : 0;
    }
    std::vector<Lines> paragraphs = Wrapped(text, maxCharactersInLine);
    // The size for the whole text has to be known before Fitting measures single lines with it.
    measure.TakeSizeFor(InDisplayOrder(paragraphs));
    for (Lines& lines : paragraphs) lines = measure.Fitting(lines);
    return InDisplayOrder(paragraphs);
}

std::string LanguageService::DecomposeSyllables(const std::string& text) {
    // The three lists follow the order of Unicode, because the positions in them are calculated
    // from the code point.
    constexpr std::u32string_view kInitials = U"ㄱㄲㄴㄷㄸㄹㅁㅂㅃㅅㅆㅇㅈㅉㅊㅋㅌㅍㅎ";
    constexpr std::u32string_view kMedials = U"ㅏㅐㅑㅒㅓㅔㅕㅖㅗㅘㅙㅚㅛㅜㅝㅞㅟㅠㅡㅢㅣ";
    /// Behind none.
    constexpr std::u32string_view kFinals = U"ㄱㄲㄳㄴㄵㄶㄷㄹㄺㄻㄼㄽㄾㄿㅀㅁㅂㅄㅅㅆㅇㅈㅊㅋㅌㅍㅎ";
    constexpr char32_t kFirst = U'가', kLast = U'힣';
    std::u32string letters;
    for (const char32_t c : engine::text::ToUtf32(text)) {
        if (c < kFirst || c > kLast) {
            letters += c;
            continue;
        }
        // Each initial covers 21 medials times 28 endings, the 28th being none, which makes 588
        // syllables. "한" is number 10588: divided by 588 that is 18, "ㅎ", with 4 left over. 4 / 28
        // is 0, "ㅏ", and 10588 % 28 is 4, the fourth final, "ㄴ".
        const size_t syllable = c - kFirst, ofInitial = kMedials.size() * (kFinals.size() + 1);
        letters += kInitials[syllable / ofInitial];
        letters += kMedials[syllable % ofInitial / (kFinals.size() + 1)];
        // 0 stands for no final, so "가" gives just two letters, and the others are shifted by one.
        if (const size_t last = syllable % (kFinals.size() + 1)) letters += kFinals[last - 1];
    }
    return engine::text::ToUtf8(letters);
}

std::string LanguageService::RemoveDiacritics(const std::string& text) {
    // Taken apart, "é" is an "e" and a mark of its own, which can then be dropped. Composing at
    // the end joins what was split without being a mark, such as Korean syllables.
    std::u32string letters = engine::text::ToUtf32(engine::text::Decompose(text));
    std::erase_if(letters, &engine::text::IsMark);
    return engine::text::Compose(engine::text::ToUtf8(letters));
}

}  // namespace game
