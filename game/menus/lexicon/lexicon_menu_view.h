#pragma once

#include "engine/audio/audio_source.h"
#include "engine/widgets/label.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/texture_view.h"
#include "game/ui/menus/flag_menu_view.h"
#include "game/menus/lexicon/long_list.h"

namespace game {

/// The word book's pages: letters, the words of one, and all that there is about a word. See `Lexicon` for what it
/// follows, and `lexicon_widgets.h` for the parts.
class LexiconMenuView : public FlagMenuView {
public:
    static constexpr std::string_view OPEN = "LexiconMenu.OPEN";
    static constexpr std::string_view CLOSE = "LexiconMenu.CLOSE";

    engine::Ref<engine::Layout> LetterGrid, WordsGrid, InfoTable;
    engine::Ref<engine::Object> LetterTemplate, WordTemplate;
    engine::Ref<engine::Object> InfoPanel;
    /// The list of words and the word's page. They lie beside each other, and on a tall screen one below the other.
    engine::Ref<engine::Widget> wordsPart, infoPart;
    /// The line between them.
    engine::Ref<engine::Object> fold;
    engine::Ref<engine::Label> WordLabel, PosLabel, CefrLabel, PronunciationIpaLabel, PronunciationSpelledLabel;
    /// Says the word; hidden for one that has no sound, and while voices are off.
    engine::Ref<engine::Button> AudioButton;
    engine::Ref<engine::Button> ToggleButton, LearnedLocationButton;
    engine::Ref<engine::Object> DefinitionTemplate, ExampleTemplate, AlternativeFormTemplate, ChartTemplate,
        RelatedFormsTemplate, AdditionalExamplesTemplate, ImageTemplate;

    void init() override;
    void LetterOnClick(const std::string& letter);
    void ChangeAlphabet();
    void SetWordInfo(const engine::Value& id);
    void AddLetters(const List<std::string>& letters);
    void AddLetter(const std::string& letter);
    void AddWords(const List<std::string>& ids);
    void AddWord(const std::string& id);
    void ClearLetters();
    void ClearWords();
    void ClearInfoGrid();
    void RepositionElements();
    void SelfOpen();
    void SelfHide();

    static constexpr auto Fields() {
        using engine::Field;
        using V = LexiconMenuView;
        return CombinedFields(
            FlagMenuView::Fields(),
            ListFields(Field("LetterGrid", &V::LetterGrid), Field("WordsGrid", &V::WordsGrid),
                       Field("InfoTable", &V::InfoTable), Field("LetterTemplate", &V::LetterTemplate),
                       Field("WordTemplate", &V::WordTemplate), Field("InfoPanel", &V::InfoPanel),
                       Field("wordsPart", &V::wordsPart), Field("infoPart", &V::infoPart), Field("fold", &V::fold),
                       Field("WordLabel", &V::WordLabel), Field("PosLabel", &V::PosLabel),
                       Field("CefrLabel", &V::CefrLabel), Field("PronunciationIpaLabel", &V::PronunciationIpaLabel),
                       Field("PronunciationSpelledLabel", &V::PronunciationSpelledLabel),
                       Field("AudioButton", &V::AudioButton), Field("ToggleButton", &V::ToggleButton),
                       Field("LearnedLocationButton", &V::LearnedLocationButton),
                       Field("DefinitionTemplate", &V::DefinitionTemplate), Field("ExampleTemplate", &V::ExampleTemplate),
                       Field("AlternativeFormTemplate", &V::AlternativeFormTemplate),
                       Field("ChartTemplate", &V::ChartTemplate), Field("RelatedFormsTemplate", &V::RelatedFormsTemplate),
                       Field("AdditionalExamplesTemplate", &V::AdditionalExamplesTemplate),
                       Field("ImageTemplate", &V::ImageTemplate)));
    }

protected:
    std::string_view Flag() const override { return Vars::UI::Menu::LEXICON_VISIBLE; }
    void OnVisibilityChange(bool visible) override;
    void Frame() override;

private:
    void FitShape();
    /// A word's page begins at its top.
    void OnInfoLaidOut();
    /// Opens the letter that the player types.
    void TakeTyped();
    /// Moves the list to the open word when that is out of sight.
    void ShowWord();
    /// A part of the word's page; none without its template.
    template <class Part>
    Part* AddPart(const engine::Ref<engine::Object>& partTemplate);
    void AddDefinitions(const std::string& id);
    void AddCharts(const std::string& json);
    void AddForms(const std::string& forms);
    /// Moves the strip to the open letter when that is out of sight.
    void ShowLetter();
    void ShowAudio();
    void PlayWord();

    std::string ActiveLetter;
    bool isTall_ = false;
    int height_ = 0;
    bool isInfoNew_ = false;
    engine::Ref<LongList> words_;
    std::shared_ptr<engine::AudioClip> word_;
    engine::Ref<engine::AudioSource> voice_;
};

}  // namespace game
