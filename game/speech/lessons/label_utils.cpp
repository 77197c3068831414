/*
 * Marks up a text so that its pieces can be coloured and tapped, and places objects behind or
 * between them. SetWordColor comes first: it builds the string for the label and records where
 * each piece stands, and the placing methods use those indices to ask the label for rectangles.
 * Lighting follows the audio time in two ways: a LabelBackground listens to the store and colours
 * itself, while the sprites of SetBackgroundColors are coloured by calls to SetHighlight.
 */
#include "game/speech/lessons/label_utils.h"

#include "engine/text/text.h"
#include "game/core/color_hex_x.h"
#include "game/core/store/globals.h"
#include "game/speech/lessons/phoneme_converter.h"
#include "game/speech/lessons/pronunciation_vars.h"
#include "game/ui/texts/ui_label_x.h"

namespace game::pronunciation {

using engine::Bind;
using engine::Color;
using Vars = PronunciationVars;

namespace {

/// On its label. None for a piece that isn't drawn.
std::optional<engine::Bounds> BoundsOf(const engine::Label& label, const LabelUtils::Indices& piece) {
    if (piece.last < piece.first || !label.CharacterRect(piece.first) || !label.CharacterRect(piece.last))
        return std::nullopt;
    return UILabelX::GetCharacterBoundsBetweenIndices(label, piece.first, piece.last);
}

// Grows the cache up to slot i and returns that object switched on. SwitchOffFrom has to follow
// for the slots past the last one used.
engine::Object& Take(LabelUtils::Cache& cache, size_t i, engine::Object& parent, const engine::Template& made) {
    while (cache.size() <= i) cache.push_back(&made.Instantiate(&parent));
    cache[i]->SetActive(true);
    return *cache[i];
}

void SwitchOffFrom(size_t i, const LabelUtils::Cache& cache) {
    for (; i < cache.size(); ++i) cache[i]->SetActive(false);
}

const Color& At(const List<Color>& colors, size_t i, const Color& other) {
    return i < colors.size() ? colors[i] : other;
}

}  // namespace

void LabelBackground::Start() {
    Globals::Instance().AddListener(Vars::AUDIO_TIME, Bind<&LabelBackground::OnTimeChanged>(this));
}

// Looked up on demand, so that SetSize and OnTimeChanged work before Start has run.
engine::Widget* LabelBackground::FindWidget() {
    if (!widget) widget = Get<engine::Widget>();
    return widget.Get();
}

void LabelBackground::SetSize(int width, int height) {
    if (engine::Widget* shown = FindWidget()) shown->SetSize(width + int(2 * margin.x), height + int(2 * margin.y));
}

void LabelBackground::OnTimeChanged(float time) {
    engine::Widget* shown = FindWidget();
    if (!shown) return;
    // Seconds between the time and the word's span, 0 inside it. With a span from 1.0 to 1.5 and a
    // ramp of 0.2, time 0.9 is 0.1 outside and gives light 0.5. A ramp of 0 switches without
    // fading and avoids the division.
    const float outside = std::max({start - time, time - end, 0.0f});
    const float light = outside == 0 ? 1 : ramp > 0 ? engine::Clamp01(1 - outside / ramp) : 0;
    shown->SetColor(special ? engine::Lerp(special_lowlight, special_hightlight, light)
                            : engine::Lerp(lowlight, hightlight, light));
}

std::string LabelUtils::SetWordColor(const std::string& text, const std::string& key, const List<std::string>& pieces,
                                     const List<Color>& colors, const Color& defaultColor, const List<bool>& underline,
                                     List<Indices>& indices) {
    // By characters: one may take more bytes than its other case.
    using engine::text::ToUtf32;
    using engine::text::ToUtf8;
    // Both must match character for character, as offsets found in `searched` cut the letters out
    // of `written`. The std::min below is there because substr throws when it starts past the end.
    const std::u32string written = ToUtf32(text), searched = ToUtf32(key);
    indices.clear();
    std::string marked = "[url=-1][/url]";
    // Where the search goes on, so that repeated words are told apart: in "no no" the pieces are
    // found at 0 and 3. An unfound piece leaves it in place, and later ones can still be found.
    size_t at = 0;
    for (size_t i = 0; i < pieces.size(); ++i) {
        const std::u32string piece = ToUtf32(pieces[i]);
        const size_t found = searched.find(piece, at);
        const bool isFound = found != std::u32string::npos;
        if (isFound) marked += ToUtf8(searched.substr(at, found - at));
        const bool isUnderlined = i < underline.size() && underline[i];
        const Color& color = i < colors.size() ? colors[i] : defaultColor;
        marked += engine::Format("[url={}]{}{}", i, ColorHexX::ToHexString(color), isUnderlined ? "[u]" : "");
        // Counts bytes of the marked-up string, tags included. Three ASCII letters that start at
        // 40 give 40 and 42; an unfound piece gives 40 and 39, which BoundsOf takes as nothing to
        // draw.
        const int first = int(marked.size());
        if (isFound)
            marked += ToUtf8(written.substr(std::min(found, written.size()), piece.size()));
        else
            engine::Log::Info("got it");
        indices.push_back({first, int(marked.size()) - 1});
        marked += isUnderlined ? "[/u][-][/url]" : "[-][/url]";
        if (isFound) at = found + piece.size();
    }
    return marked + ToUtf8(searched.substr(std::min(at, searched.size())));
}

// Makes new copies at each call and reuses none. Entry i of the result belongs to piece i, even
// when that isn't drawn.
List<engine::Ref<LabelBackground>> LabelUtils::AddWordBackgrounds(
    engine::Object& parent, const engine::Template& background, const engine::Label& label,
    const List<Indices>& indices, const List<bool>& highlighted, const Data::Timing* timings) {
    List<engine::Ref<LabelBackground>> made;
    for (size_t i = 0; i < indices.size(); ++i) {
        const auto bounds = BoundsOf(label, indices[i]);
        engine::Object& object = background.Instantiate(&parent);
        auto* behind = object.Get<LabelBackground>();
        if (!behind) throw std::runtime_error("what stands behind words has no LabelBackground");
        made.push_back(behind);
        behind->piece = int(i);
        if (timings && i < timings->size()) {
            behind->start = (*timings)[i].start;
            behind->end = (*timings)[i].end;
        }
        if (i < highlighted.size()) behind->special = highlighted[i];
        // Of a piece that isn't drawn nothing is seen either.
        object.SetActive(bounds.has_value());
        if (!bounds) continue;
        behind->SetSize(int(bounds->Size().x), int(bounds->Size().y));
        object.SetPosition(label.object().ToWorld(bounds->Center()));
        // Gives the copy a colour before any AUDIO_TIME arrives: -1 is further from a word
        // starting at 0 or later than the default ramp reaches.
        behind->OnTimeChanged(-1);
    }
    return made;
}

List<engine::Ref<engine::Sprite>> LabelUtils::SetBackgroundColors(
    engine::Object& parent, const engine::Template& background, Cache& cache, const engine::Label& label,
    const List<Indices>& indices, const List<Color>& colors, const Color& defaultColor) {
    List<engine::Ref<engine::Sprite>> sprites;
    for (size_t i = 0; i < indices.size(); ++i) {
        engine::Object& object = Take(cache, i, parent, background);
        auto* sprite = object.Get<engine::Sprite>();
        if (!sprite) throw std::runtime_error("what stands behind words has no Sprite");
        sprites.push_back(sprite);
        sprite->SetColor(At(colors, i, defaultColor));
        const auto bounds = BoundsOf(label, indices[i]);
        // The sprite stays in the list even when it is switched off here, since SetHighlight pairs
        // sprites and times by index.
        object.SetActive(bounds.has_value());
        if (!bounds) continue;
        sprite->SetSize(int(bounds->Size().x), int(bounds->Size().y));
        object.SetPosition(label.object().ToWorld(bounds->Center()));
    }
    // Slots left over from a longer text: with 5 cached and 3 pieces, slots 3 and 4 go off.
    SwitchOffFrom(indices.size(), cache);
    return sprites;
}

void LabelUtils::SetHighlight(float time, float maxTime, float ramp, const Data::Timing& times,
                              const List<engine::Ref<engine::Sprite>>& sprites, const List<Color>& backgroundColors,
                              const List<Color>& highlightColors, const Color& defaultBackground,
                              const Color& defaultHighlight) {
    const float ahead = time + ramp;
    for (size_t i = 0; i < times.size() && i < sprites.size(); ++i) {
        if (!sprites[i]) continue;
        sprites[i]->SetEnabled(true);
        // The ramps are shares of the piece's own time.
        const float passed = (time - times[i].start) / (times[i].end - times[i].start);
        const float outside = std::max({-passed, passed - 1, 0.0f});
        float light = outside == 0 ? 1 : ramp > 0 ? engine::Clamp01(1 - outside / ramp) : 0;
        // Here the ramp counts in seconds, and the light is only ever lowered. With a ramp of 0.4
        // it is at most 0.5 when 0.2 seconds remain, and 0 at maxTime.
        if (ahead > maxTime && light > 0) light = std::clamp(1 - (ahead - maxTime) / ramp, 0.0f, light);
        sprites[i]->SetColor(
            engine::Lerp(At(backgroundColors, i, defaultBackground), At(highlightColors, i, defaultHighlight), light));
    }
}

LabelUtils::Cache LabelUtils::SetAlert(engine::Object& parent, const engine::Template& mark, Cache& cache,
                                       const engine::Label& label, const List<Indices>& indices,
                                       const List<bool>& alerts) {
    Cache marks;
    // Gap n lies between pieces n - 1 and n, so 3 pieces have gaps 0 to 3, and alerts past those
    // are ignored.
    for (size_t gap = 0; gap < alerts.size() && gap <= indices.size(); ++gap) {
        if (!alerts[gap]) continue;
        const auto before = gap > 0 ? label.CharacterRect(indices[gap - 1].last) : std::nullopt;
        const auto after = gap < indices.size() ? label.CharacterRect(indices[gap].first) : std::nullopt;
        engine::Object& object = Take(cache, marks.size(), parent, mark);
        marks.push_back(&object);
        if (!before && !after) continue;
        engine::Vec3 at;
        // Between two drawn neighbours the mark goes to the middle of the bounds that run from the
        // one's last character to the other's first. With a single neighbour it goes to the edge
        // facing the gap.
        if (before && after)
            at = UILabelX::GetCharacterBoundsBetweenIndices(label, indices[gap - 1].last, indices[gap].first).Center();
        else
            at = {before ? before->Right() : after->x, (before ? before : after)->Center().y, 0};
        object.SetPosition(label.object().ToWorld(at));
    }
    SwitchOffFrom(marks.size(), cache);
    return marks;
}

void FocusedPhoneme::Start() {
    Globals::Instance().AddListener(Vars::FOCUSED_PHONEME, Bind<&FocusedPhoneme::OnPhonemeChanged>(this));
}

void FocusedPhoneme::OnPhonemeChanged(const std::string& phoneme) {
    Get<engine::Label>()->SetText("/" + PhonemeConverter::Arp2Ipa(phoneme).value_or("") + "/");
}

}  // namespace game::pronunciation
