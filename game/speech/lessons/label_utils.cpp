#include "game/speech/lessons/label_utils.h"

#include "engine/text/text.h"
#include "game/core/color_hex_x.h"
#include "game/core/store/globals.h"
#include "game/speech/lessons/phoneme_converter.h"
#include "game/speech/lessons/pronunciation_vars.h"

namespace game::pronunciation {

using engine::Bind;
using engine::Color;
using Vars = PronunciationVars;

void LabelBackground::Start() {
    Globals::Instance().AddListener(Vars::AUDIO_TIME, Bind<&LabelBackground::OnTimeChanged>(this));
}

engine::Widget* LabelBackground::FindWidget() {
    if (!widget) widget = Get<engine::Widget>();
    return widget.Get();
}

void LabelBackground::SetSize(int width, int height) {
    if (engine::Widget* shown = FindWidget())
        shown->SetSize(width + int(2 * margin.x), height + int(2 * margin.y));
}

void LabelBackground::OnTimeChanged(float time) {
    engine::Widget* shown = FindWidget();
    if (!shown) return;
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
    const std::u32string written = ToUtf32(text), searched = ToUtf32(key);
    indices.clear();
    std::string marked = "[url=-1][/url]";
    size_t at = 0;
    for (size_t i = 0; i < pieces.size(); ++i) {
        const std::u32string piece = ToUtf32(pieces[i]);
        const size_t found = searched.find(piece, at);
        const bool isFound = found != std::u32string::npos;
        if (isFound) marked += ToUtf8(searched.substr(at, found - at));
        const bool isUnderlined = i < underline.size() && underline[i];
        const Color& color = i < colors.size() ? colors[i] : defaultColor;
        marked += engine::Format("[url={}]{}{}", i, ColorHexX::ToHexString(color), isUnderlined ? "[u]" : "");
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

List<engine::Ref<LabelBackground>> LabelUtils::AddWordBackgrounds(engine::Object& parent,
                                                                 const engine::Template& background,
                                                                 const engine::Label& label,
                                                                 const List<Indices>& indices,
                                                                 const List<bool>& highlighted,
                                                                 const Data::Timing* timings) {
    List<engine::Ref<LabelBackground>> made;
    for (size_t i = 0; i < indices.size(); ++i) {
        const auto first = label.CharacterRect(indices[i].first), last = label.CharacterRect(indices[i].last);
        engine::Object& object = background.Instantiate(&parent);
        auto* behind = object.Get<LabelBackground>();
        if (!behind) throw std::runtime_error("what stands behind words has no LabelBackground");
        made.push_back(behind);
        if (timings && i < timings->size()) {
            behind->start = (*timings)[i].start;
            behind->end = (*timings)[i].end;
        }
        if (i < highlighted.size()) behind->special = highlighted[i];
        // Of a piece that isn't drawn nothing is seen either.
        object.SetActive(first && last && indices[i].last >= indices[i].first);
        if (!object.IsActiveSelf()) continue;
        const float left = std::min(first->x, last->x), bottom = std::min(first->y, last->y);
        const float right = std::max(first->Right(), last->Right()), top = std::max(first->Top(), last->Top());
        behind->SetSize(int(right - left), int(top - bottom));
        object.SetPosition(label.object().ToWorld({(left + right) / 2, (bottom + top) / 2, 0}));
        behind->OnTimeChanged(-1);
    }
    return made;
}

void FocusedPhoneme::Start() {
    Globals::Instance().AddListener(Vars::FOCUSED_PHONEME, Bind<&FocusedPhoneme::OnPhonemeChanged>(this));
}

void FocusedPhoneme::OnPhonemeChanged(const std::string& phoneme) {
    Get<engine::Label>()->SetText("/" + PhonemeConverter::Arp2Ipa(phoneme).value_or("") + "/");
}

}  // namespace game::pronunciation
