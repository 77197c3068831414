/*
 * Carries a look between its CSV text and a body. `LoadCSV` parses the text into a `Table`, sets
 * the body, disables its meshes and then applies the rows in two passes through
 * `AvatarCustomizer`. `DumpCSV` writes two heading lines and then the rows that each mesh's
 * `MeshAppearance` keeps. Cells end at every comma, without quoting, so no value can contain one.
 */
#include "game/characters/avatar/looks/appearance.h"

#include <algorithm>

#include "engine/core/format.h"
#include "engine/text/number.h"
#include "game/characters/avatar/looks/appearance_error.h"
#include "game/characters/avatar/looks/avatar_customizer.h"
#include "game/characters/avatar/looks/mesh_appearance.h"
#include "game/characters/avatar/looks/skinned_meshes.h"

namespace game {

using engine::Object;

namespace {

using Cells = List<std::string>;

// Empty cells are kept, also at the end, for which the loop runs up to and including the text's
// size: "a,,b" gives three cells, "a," two and an empty text one.
Cells Split(std::string_view text, std::string_view separators) {
    Cells cells;
    for (size_t from = 0; from <= text.size();) {
        const size_t end = std::min(text.find_first_of(separators, from), text.size());
        cells.emplace_back(text.substr(from, end - from));
        from = end + 1;
    }
    return cells;
}

/// A look's rows, whose cells are asked for by the names of their columns.
class Table {
public:
    explicit Table(const std::string& text) {
        Cells lines = Split(text, "\r\n");
        // A line end of two characters leaves an empty line between them; this drops it, along
        // with blank lines and the one after the last line end.
        std::erase(lines, "");
        if (lines.size() < 2) throw AppearanceError("a look begins with two lines");
        columns_ = Split(lines[0], ",");
        for (auto column = columns_.begin(); column != columns_.end(); ++column)
            if (std::find(columns_.begin(), column, *column) != column)
                throw AppearanceError(engine::Format("a look has two columns \"{}\"", *column));
        for (size_t i = 1; i < lines.size(); ++i) {
            rows_.push_back(Split(lines[i], ","));
            // The line of kinds, at 1, may be longer than the heading, the rows after it may not.
            // A short row passes here and throws in `Cell` only when a cell that it lacks is asked
            // for.
            if (i > 1 && rows_.back().size() > columns_.size())
                throw AppearanceError(engine::Format("a row of a look is too long: {}", lines[i]));
        }
    }

    /// The first row tells the columns' kinds, and below "mesh" the body's name.
    std::string Body() const { return PlaceOf("mesh") < columns_.size() ? Cell(0, "mesh") : std::string(); }
    size_t Size() const { return rows_.size(); }

    // The reference points into the table and is good for as long as that lives.
    const std::string& Cell(size_t row, std::string_view column) const {
        const size_t place = PlaceOf(column);
        if (place >= columns_.size() || place >= rows_[row].size())
            throw AppearanceError(engine::Format("row {} of a look has no \"{}\"", row, column));
        return rows_[row][place];
    }

private:
    // Gives the number of columns for a name that isn't there, which is what `Cell` and `Body`
    // test for.
    size_t PlaceOf(std::string_view column) const {
        return size_t(std::ranges::find(columns_, column) - columns_.begin());
    }

    Cells columns_;
    List<Cells> rows_;
};

}  // namespace

// An empty text leaves the body as it is. The table is built before the body is touched, so a
// fault in the heading or a row that is too long throws with nothing changed; a missing cell
// throws when its row is reached.
void Appearance::LoadCSV(Object& obj, const std::string& id, const std::string& data) {
    if (data.empty()) return;
    const Table table(data);
    AvatarCustomizer::SetGender(obj, id, table.Body());
    AvatarCustomizer::DisableMeshes(obj, id);

    const auto part = [&](size_t row) { return engine::text::ParseInt(table.Cell(row, "index")).value_or(0); };
    // Row 0 holds the kinds and the body's name, so the meshes begin at 1.
    for (size_t row = 1; row < table.Size(); ++row) {
        const std::string &mesh = table.Cell(row, "mesh"), &type = table.Cell(row, "type");
        // Counts for materials only, with 0 for what isn't a number. In a row such as
        // "nose_increase,blend_shape,0.5,,,,," the same cell holds the weight, which is read again
        // as a float below.
        const int index = part(row);
        AvatarCustomizer::SetMeshActive(obj, true, id, mesh);
        if (type == "diffuse" || type == "doublesided" || type == "hair")
            AvatarCustomizer::SetMeshColor(obj, id, mesh, index, table.Cell(row, "default_color"), type != "diffuse");
        else if (type == "blend_shape")
            AvatarCustomizer::SetBlendShape(obj, mesh,
                                            engine::text::ParseFloat(table.Cell(row, "index")).value_or(0));
    }
    // A second pass, so that the meshes of all rows are active and coloured before the first
    // texture or hair is set.
    for (size_t row = 1; row < table.Size(); ++row) {
        const std::string &mesh = table.Cell(row, "mesh"), &type = table.Cell(row, "type");
        if (type == "diffuse" || type == "doublesided")
            AvatarCustomizer::SetMeshTexture(obj, id, mesh, part(row), table.Cell(row, "texture"),
                                             table.Cell(row, "tint"), type == "doublesided");
        else if (type == "hair")
            AvatarCustomizer::SetHair(obj, id, mesh, part(row), table.Cell(row, "texture"), table.Cell(row, "tint"),
                                      table.Cell(row, "spec_texture"), table.Cell(row, "spec_color"));
    }
}

std::string Appearance::DumpCSV(const Object& obj) {
    std::string body;
    // Of several active children the last gives the name; with none the cell stays empty.
    for (const Object* child : obj.Children())
        if (child->IsActive()) body = child->Name();
    // The name goes into the second line below "mesh", where `Table::Body` looks for it.
    std::string text = "mesh,type,index,default_color,texture,tint,spec_texture,spec_color\n" + body +
                       ",,int,color,,color,,color\n";
    for (const engine::MeshRenderer* mesh : SkinnedMeshes(obj))
        for (size_t i = 0; i < mesh->materials.size(); ++i)
            if (const auto line = GetPendingMeshLine(mesh->Name(), int(i), mesh->Get<MeshAppearance>());
                line && !line->empty())
                text += *line + '\n';
    return text;
}

// Joins the kept cells as `Split` would take them apart: "a", "" and "b" give "a,,b". A mesh
// without a `MeshAppearance`, or a material without cells, gives none and so adds no row.
std::optional<std::string> Appearance::GetPendingMeshLine(const std::string&, int material,
                                                          const MeshAppearance* meshAppearance) {
    const Cells* cells = meshAppearance ? meshAppearance->GetAppearance(material) : nullptr;
    if (!cells || cells->empty()) return std::nullopt;
    std::string line = cells->front();
    for (size_t i = 1; i < cells->size(); ++i) line += ',' + (*cells)[i];
    return line;
}

}  // namespace game
