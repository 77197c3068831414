#pragma once

#include "engine/core/json.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/layout/grid.h"
#include "engine/widgets/texture_view.h"
#include "engine/widgets/touch/touch_target.h"
#include "game/core/store/collections.h"
#include "game/ui/texts/label_text.h"

/// The parts of the word book's pages, each on a template. What a template lacks is left out.
namespace game {

/// A letter of the alphabet, by its object's name.
class LexiconUILetter : public engine::Component, public engine::TouchTarget {
public:
    /// Shown while it is the open one, and while it isn't.
    std::vector<engine::Ref<engine::Object>> states;

    void OnClick() override;

    static constexpr auto Fields() { return ListFields(engine::Field("states", &LexiconUILetter::states)); }

protected:
    void Start() override;

private:
    void OnLetter(const std::string& active);
};

/// A word of the list. Its label's object is named with the word's id.
class LexiconUIWord : public engine::Component, public engine::TouchTarget {
public:
    /// Shown while it isn't the open one, and while it is.
    std::vector<engine::Ref<engine::Object>> states;
    engine::Ref<engine::Label> myLabel;

    void SetLabel(const std::string& text);
    void OnClick() override;

    static constexpr auto Fields() {
        return ListFields(engine::Field("states", &LexiconUIWord::states),
                          engine::Field("myLabel", &LexiconUIWord::myLabel));
    }

protected:
    void Start() override;

private:
    void OnWord(const std::string& active);
};

/// As wide as the panel that it lies in lets it be.
class LexiconUIText : public engine::Component {
public:
    /// What the panel has beside the text, in units.
    float margin = 110;

protected:
    virtual engine::Label* TextLabel() const = 0;
    void Start() override;
};

class LexiconUIDefinition : public LexiconUIText {
public:
    engine::Ref<engine::Label> DefinitionLabel;

    void SetDefinition(const std::string& text);

    static constexpr auto Fields() {
        return ListFields(engine::Field("DefinitionLabel", &LexiconUIDefinition::DefinitionLabel));
    }

protected:
    engine::Label* TextLabel() const override { return DefinitionLabel.Get(); }
};

class LexiconUIExample : public LexiconUIText {
public:
    engine::Ref<engine::Label> ExampleLabel;
    /// Goes to where it was said.
    engine::Ref<engine::Button> ExampleButton;
    float exampleLabelIndent = 60;

    void SetExampleText(const std::string& text);
    /// It stays hidden.
    void SetExampleButton(const std::string& title, const std::string& activityId);
    void SetupExampleObject(const std::string& example, const std::string& title, const std::string& activityId);

    static constexpr auto Fields() {
        return ListFields(engine::Field("ExampleLabel", &LexiconUIExample::ExampleLabel),
                          engine::Field("ExampleButton", &LexiconUIExample::ExampleButton),
                          engine::Field("exampleLabelIndent", &LexiconUIExample::exampleLabelIndent));
    }

protected:
    engine::Label* TextLabel() const override { return ExampleLabel.Get(); }
    void Start() override;
};

class LexiconUIAltForms : public LexiconUIText {
public:
    engine::Ref<engine::Label> AltFormLabel;

    /// Forms with "|" between them, each on a line of its own.
    void SetAltFormText(const std::string& text);

    static constexpr auto Fields() {
        return ListFields(engine::Field("AltFormLabel", &LexiconUIAltForms::AltFormLabel));
    }

protected:
    engine::Label* TextLabel() const override { return AltFormLabel.Get(); }
};

class LexiconUIAdditionalExamples : public LexiconUIText {
public:
    engine::Ref<engine::Label> AdditionalExamplesLabel;

    void SetAdditionalExamplesText(const std::string& text);

    static constexpr auto Fields() {
        return ListFields(
            engine::Field("AdditionalExamplesLabel", &LexiconUIAdditionalExamples::AdditionalExamplesLabel));
    }

protected:
    engine::Label* TextLabel() const override { return AdditionalExamplesLabel.Get(); }
};

/// The forms of a word in columns.
class LexiconUIChart : public engine::Component {
public:
    /// Cells by the column's title; a column without one is called by its number.
    using Columns = Dictionary<std::string, List<std::string>>;

    engine::Ref<engine::Label> ChartTitleLabel;
    engine::Ref<engine::Grid> ColumnGrid;
    /// With a label for the title and a layout for the cells.
    engine::Ref<engine::Object> ChartColumnTemplate;
    engine::Ref<engine::Object> ChartEntryTemplate, ChartEmptyEntryTemplate;
    engine::Ref<engine::Widget> CenteringContainer;

    /// Throws `std::invalid_argument` for two columns of one title, and `JsonError` for what is no chart.
    static Columns ReadColumns(const engine::Json& chart);
    void SetupChart(const std::string& title, const Columns& columns);

    static constexpr auto Fields() {
        using engine::Field;
        using V = LexiconUIChart;
        return ListFields(Field("ChartTitleLabel", &V::ChartTitleLabel), Field("ColumnGrid", &V::ColumnGrid),
                          Field("ChartColumnTemplate", &V::ChartColumnTemplate),
                          Field("ChartEntryTemplate", &V::ChartEntryTemplate),
                          Field("ChartEmptyEntryTemplate", &V::ChartEmptyEntryTemplate),
                          Field("CenteringContainer", &V::CenteringContainer));
    }

protected:
    void Start() override;

private:
    void SetChartTitle(const std::string& title);
    void AddChart(const Columns& columns);
    void AddColumn(const std::string& title, const List<std::string>& cells);
    /// All columns become as high as the longest one needs.
    void MakeRoom();
};

class LexiconUIImage : public engine::Component {
public:
    engine::Ref<engine::TextureView> LexiconImageTexture;

    static constexpr auto Fields() {
        return ListFields(engine::Field("LexiconImageTexture", &LexiconUIImage::LexiconImageTexture));
    }
};

/// A button to the activity in which a word was learned.
class LexiconUILearnedLoc : public engine::Component {
public:
    engine::Ref<engine::Button> LocButton;

    void SetLearnedLocButton(const std::string& title, const std::string& activityId);

    static constexpr auto Fields() {
        return ListFields(engine::Field("LocButton", &LexiconUILearnedLoc::LocButton));
    }
};

}  // namespace game
