#pragma once

#include "engine/core/fields.h"
#include "game/core/store/collections.h"
#include "game/core/store/scalar.h"
#include "game/learning/expressions/expression.h"

namespace game::Adv {

/// The base of an adventure sheet's records. What a record saves is kept under its prefix and id.
///
/// Records are shared: the model's lists own them. Those that refer to each other in circles do so weakly.
class BaseVO : public IBaseVO, public std::enable_shared_from_this<BaseVO> {
public:
    const std::string& id() const { return scalar.id; }
    void SetId(std::string id) { scalar.id = std::move(id); }

    void ResolveData() override {}
    std::optional<std::string> getParsedLinkExprString(const std::string& text) const override;
    /// For messages.
    virtual std::string ToString() const = 0;

    /// Where it stands in the sheet, from 1; 0 for a record that no sheet has. See `ReadPage`.
    int row = 0;
    std::string_view page;
    /// For authors: "adv_breakfast, ScriptElements, row 14, column param1". Without a column it names the row.
    std::string PlaceOf(std::string_view column = {}) const;

    static constexpr auto Fields() { return ListFields(engine::Field("id", &BaseVO::scalar, {}, &BaseVO::ReadId)); }

protected:
    /// The pieces between "|", without empty ones.
    static List<std::string> parsePipes(std::string_view text);
    /// What the expression in a cell gives. One that can't be evaluated is logged with its place, and gives none.
    std::optional<ExpressionResult> Evaluate(std::string_view column, const std::string& cell) const;
    /// This record as its own type, shared with whoever else has it.
    template <class Record>
    std::shared_ptr<Record> Shared(this Record& self) {
        return std::static_pointer_cast<Record>(self.shared_from_this());
    }

    Scalar scalar;

private:
    static void ReadId(const engine::Json& json, Scalar& scalar) { engine::ReadJson(json, scalar.id); }
};

}  // namespace game::Adv
