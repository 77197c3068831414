/*
 * Turns the bytes of a binary glTF file into nodes, meshes with materials, and animation clips.
 * The JSON text is checked first, then tinygltf parses the whole, and a reader converts the
 * result: materials, then the node tree, then the meshes of the nodes that were reached, then the
 * clips. The later steps rely on the tables that the earlier ones filled, above all on each node's
 * place and path. Geometry, poses and tracks are mirrored along x on the way, and all of these
 * must agree. Data that doesn't fit ends the reading with an exception, so no half-read content is
 * handed out.
 */
#include "engine/models/gltf_reader.h"

#include <cstring>
#include <fstream>
#include <numeric>
#include <set>

// The pictures in a file are read by our own textures, and nothing outside of it is ever opened.
#define TINYGLTF_IMPLEMENTATION
#define TINYGLTF_NO_STB_IMAGE
#define TINYGLTF_NO_STB_IMAGE_WRITE
#define TINYGLTF_NO_EXTERNAL_IMAGE
#define TINYGLTF_NO_FS
#include <tiny_gltf.h>

#include "engine/models/color_chart.h"

namespace engine {

namespace {

[[noreturn]] void Fail(const char* what) { throw std::runtime_error(what); }

// Indices come from the file and are checked here before use. The -1 that stands for "none" fails
// too, so callers test for it first where a thing may be missing. The reference lives as long as
// the list does.
template <class T>
const T& At(const std::vector<T>& list, int index, const char* what) {
    if (index < 0 || size_t(index) >= list.size()) throw std::runtime_error(Format("there is no {} {}", what, index));
    return list[size_t(index)];
}

/// The library goes into nested values by recursion.
bool IsNestedTooDeep(std::string_view json) {
    int depth = 0;
    bool inText = false;
    for (size_t i = 0; i < json.size(); ++i) {
        const char c = json[i];
        // An escaped character is skipped whole, so that the quote in \" doesn't end the text.
        if (inText && c == '\\')
            ++i;
        else if (c == '"')
            inText = !inText;
        else if (!inText && (c == '[' || c == '{') && ++depth > Json::kMaximumDepth)
            return true;
        else if (!inText && (c == ']' || c == '}'))
            --depth;
    }
    // Whether brackets match is not decided here; that is left to the parsers.
    return false;
}

/// The library hands on a picture's bytes without a look at where they lie.
void CheckPictures(std::string_view text) {
    // A name may be written in numbers.
    if (!text.contains("\"images\"") && !text.contains("\\u")) return;
    // This parser gives names with their escapes resolved, so a disguised "images" is found as
    // well.
    const Json file = Json::Parse(text);
    const auto at = [](const Json& list, const Json& index) -> const Json& {
        static const Json kNone;
        const auto place = size_t(index.Integer(-1));
        // An index of -1 becomes the largest size_t and so finds `kNone`, just like one past the
        // end.
        return place < list.Items().size() ? list.Items()[place] : kNone;
    };
    for (const Json& picture : file["images"].Items()) {
        // One without a buffer view passes here but fails in `ReadMaterials`, which takes the
        // bytes from `View`.
        if (!picture.Has("bufferView")) continue;
        const Json& view = at(file["bufferViews"], picture["bufferView"]);
        const double begin = view["byteOffset"].Number(), length = view["byteLength"].Number();
        // The sum is made in doubles, where it can't wrap around, and the condition is negated as
        // a whole so that a NaN fails too. With begin 100 and length 50 a buffer of 150 bytes is
        // enough, one of 149 is not.
        if (!(begin >= 0 && length > 0 && begin + length <= at(file["buffers"], view["buffer"])["byteLength"].Number()))
            Fail("a picture lies outside of its buffer");
    }
}

tinygltf::Model Parse(std::string_view bytes) {
    // The header ends with the length and the kind of the text that comes first.
    constexpr size_t kHeader = 20;
    // The size is checked before anything is read at a fixed place, and `substr` below would throw
    // if its start lay beyond the end.
    if (bytes.size() < kHeader || !bytes.starts_with("glTF")) Fail("it is no binary glTF file");
    uint32_t textLength = 0;
    std::memcpy(&textLength, bytes.data() + 12, sizeof(textLength));
    // This has to come before both parsers see the text. A length that goes beyond the file is
    // harmless to `substr`, which cuts it to what is there.
    if (IsNestedTooDeep(bytes.substr(kHeader, textLength))) Fail("it is nested too deep");
    CheckPictures(bytes.substr(kHeader, textLength));
    tinygltf::TinyGLTF loader;
    // The loader does nothing and reports success, so tinygltf leaves the pictures undecoded;
    // `ReadMaterials` reads their bytes from the buffers.
    loader.SetImageLoader([](tinygltf::Image*, int, std::string*, std::string*, int, int, const unsigned char*, int,
                             void*) { return true; },
                          nullptr);
    tinygltf::Model file;
    std::string error, warning;
    if (!loader.LoadBinaryFromMemory(&file, &error, &warning, reinterpret_cast<const unsigned char*>(bytes.data()),
                                     unsigned(bytes.size())))
        throw std::runtime_error(error.empty() ? "it is damaged" : error.substr(0, error.find('\n')));
    return file;
}

// Flipping x changes the handedness of the space. Doing it to points alone would turn triangles
// inside out, so `AddPart` also reverses their corners.
Vec3 Mirrored(Vec3 v) { return {-v.x, v.y, v.z}; }
// Seen in the mirror, a turn about x stays as it is and turns about y and z go the other way. A
// quarter turn about y, (0, 0.707, 0, 0.707), becomes (0, -0.707, 0, 0.707).
Quat Mirrored(const Quat& q) { return {q.x, -q.y, -q.z, q.w}; }

/// The file's colour factors are linear, materials take them as they are seen.
float Seen(double linear) {
    // Factors outside of 0..1 are cut off, then the sRGB curve is applied: 0.5 becomes about
    // 0.735, and 0.001, on the straight piece near black, 0.01292.
    const double value = std::clamp(linear, 0.0, 1.0);
    return float(value <= 0.0031308 ? value * 12.92 : 1.055 * std::pow(value, 1 / 2.4) - 0.055);
}

// Good for one `Read`, which moves the content out. It keeps a reference to the parsed file, which
// must outlive it.
class Reader {
public:
    explicit Reader(const tinygltf::Model& file)
        : file_(file), places_(file.nodes.size(), -1), paths_(file.nodes.size()) {}

    GltfContent Read() {
        // Meshes take their materials by number from `materials_`, so these must be there first.
        ReadMaterials();
        // Without a scene no nodes are read. A default scene of -1 means that the file names none,
        // and the first is taken.
        if (!file_.scenes.empty())
            for (const int node : At(file_.scenes, std::max(0, file_.defaultScene), "scene").nodes)
                ReadNode(node, -1, 0);
        // Meshes wait until all nodes are placed: a skeleton may name bones that come later in the
        // tree, and the reference into `content_.nodes` would dangle if the list still grew.
        for (size_t i = 0; i < file_.nodes.size(); ++i)
            if (places_[i] >= 0) ReadMesh(file_.nodes[i], content_.nodes[size_t(places_[i])]);
        // Clips come last because they need the nodes' paths and, for the rest pose, their final
        // placement.
        for (const tinygltf::Animation& animation : file_.animations) ReadClip(animation);
        return std::move(content_);
    }

private:
    std::string_view View(int index) const {
        const tinygltf::BufferView& view = At(file_.bufferViews, index, "buffer view");
        const std::vector<unsigned char>& buffer = At(file_.buffers, view.buffer, "buffer").data;
        // The offset is compared first, so the subtraction can't go below zero, and no sum is made
        // that could overflow. In a buffer of 100 bytes, offset 90 with length 20 fails as 20 >
        // 10. The result points into the file's buffer and copies nothing.
        if (view.byteOffset > buffer.size() || view.byteLength > buffer.size() - view.byteOffset)
            Fail("a buffer ends too early");
        return {reinterpret_cast<const char*>(buffer.data()) + view.byteOffset, view.byteLength};
    }

    /// The numbers of an accessor, one after another. Normalized ones become 0..1 or -1..1.
    template <class To>
    std::vector<To> Numbers(int index, int width) const {
        const tinygltf::Accessor& accessor = At(file_.accessors, index, "accessor");
        if (accessor.sparse.isSparse) Fail("it has sparse data");
        // Only the number of components is compared, so the caller's width decides which shapes
        // pass.
        if (tinygltf::GetNumComponentsInType(uint32_t(accessor.type)) != width)
            Fail("data of another shape is expected");
        // An accessor without a buffer view has -1 here and fails in `View`. After this call the
        // index is known to be good, which the direct access below relies on.
        const std::string_view view = View(accessor.bufferView);
        const int size = tinygltf::GetComponentSizeInBytes(uint32_t(accessor.componentType));
        if (size <= 0) Fail("it has unknown numbers");
        const size_t row = size_t(size * width);
        // A stride of 0 means that rows are packed tightly. Three floats make a row of 12 bytes:
        // stride 0 gives 12, and 32 stays 32 for interleaved data.
        const size_t stride = std::max(row, file_.bufferViews[size_t(accessor.bufferView)].byteStride);
        // It must return before the check below, where `count - 1` would wrap around.
        if (accessor.count == 0) return {};
        // The last row needs only its own bytes, not a full stride. With 44 bytes, rows of 12 and
        // a stride of 16, (44 - 12) / 16 = 2 rows follow the first, so a count of 3 fits and 4
        // doesn't. Dividing avoids a product that a huge count could overflow.
        if (accessor.byteOffset > view.size() || view.size() - accessor.byteOffset < row ||
            (view.size() - accessor.byteOffset - row) / stride < accessor.count - 1)
            Fail("a list ends too early");
        std::vector<To> numbers;
        numbers.reserve(accessor.count * size_t(width));
        // The argument carries nothing but its type, by which the switch below picks how the bytes
        // are read.
        const auto read = [&]<class From>(From) {
            for (size_t i = 0; i < accessor.count; ++i)
                for (size_t k = 0; k < size_t(width); ++k) {
                    From number;
                    // Copied byte by byte, because nothing guarantees that the number is aligned
                    // for its type.
                    std::memcpy(&number, view.data() + accessor.byteOffset + i * stride + k * sizeof(From),
                                sizeof(From));
                    if constexpr (std::is_integral_v<From> && std::is_floating_point_v<To>) {
                        if (accessor.normalized) {
                            // Signed types reach one step further down than up: -128 / 127 is a
                            // little below -1 and is raised to -1. An unsigned 255 gives exactly
                            // 1.
                            numbers.push_back(std::max(To(-1), To(number) / To(std::numeric_limits<From>::max())));
                            continue;
                        }
                    } else if constexpr (std::is_floating_point_v<From>) {
                        // Floats are refused where whole numbers are asked for, as with indices
                        // and bones; infinities and NaNs are refused everywhere, so later code
                        // needn't look for them.
                        if (!std::is_floating_point_v<To> || !std::isfinite(number)) Fail("it has impossible numbers");
                    }
                    // A negative number read as uint32_t wraps to a huge one, which the range
                    // checks on corners and bones then refuse.
                    numbers.push_back(To(number));
                }
        };
        switch (accessor.componentType) {
            case TINYGLTF_COMPONENT_TYPE_BYTE:
                read(int8_t());
                break;
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
                read(uint8_t());
                break;
            case TINYGLTF_COMPONENT_TYPE_SHORT:
                read(int16_t());
                break;
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
                read(uint16_t());
                break;
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
                read(uint32_t());
                break;
            case TINYGLTF_COMPONENT_TYPE_FLOAT:
                read(float());
                break;
            default:
                // Types whose size tinygltf knows but that have no case above, such as signed
                // 32-bit integers, end here.
                Fail("it has unknown numbers");
        }
        return numbers;
    }

    // Positions, normals and the ways of morph targets all come through here, so they are mirrored
    // alike.
    std::vector<Vec3> Directions(int index) const {
        const std::vector<float> numbers = Numbers<float>(index, 3);
        std::vector<Vec3> directions(numbers.size() / 3);
        for (size_t i = 0; i < directions.size(); ++i)
            directions[i] = {-numbers[i * 3], numbers[i * 3 + 1], numbers[i * 3 + 2]};
        return directions;
    }

    void ReadMaterials() {
        // One entry for each image, in the file's order, because a texture names its picture by
        // that number.
        std::vector<std::shared_ptr<Texture>> pictures;
        for (const tinygltf::Image& image : file_.images) {
            auto picture = Texture::FromFile(std::string(View(image.bufferView)));
            if (!picture) Fail("a picture in it can't be read");
            picture->name = image.name;
            pictures.push_back(std::move(picture));
        }
        for (const tinygltf::Material& from : file_.materials) {
            auto material = std::make_shared<Material>();
            material->name = from.name;
            const auto& surface = from.pbrMetallicRoughness;
            const std::vector<double>& color = surface.baseColorFactor;
            // Opacity is no light, so it skips the curve that the three colours go through.
            if (color.size() == 4)
                material->Set("color", Color{Seen(color[0]), Seen(color[1]), Seen(color[2]), float(color[3])});
            if (surface.baseColorTexture.index >= 0) {
                const tinygltf::Texture& texture = At(file_.textures, surface.baseColorTexture.index, "texture");
                const auto& picture = At(pictures, texture.source, "picture");
                if (texture.sampler >= 0) {
                    const tinygltf::Sampler& sampler = At(file_.samplers, texture.sampler, "sampler");
                    // These settings go onto the picture itself, not onto the material that names
                    // it.
                    picture->repeat = sampler.wrapS == TINYGLTF_TEXTURE_WRAP_REPEAT;
                    // A filter that the file leaves out is -1. That counts as smooth here, and as
                    // without mipmaps in the next line, where the filters with mipmaps have the
                    // higher numbers, from 9984 on, and the plain ones are 9728 and 9729.
                    picture->smooth = sampler.magFilter != TINYGLTF_TEXTURE_FILTER_NEAREST;
                    picture->mipmaps = sampler.minFilter >= TINYGLTF_TEXTURE_FILTER_NEAREST_MIPMAP_NEAREST;
                }
                material->Set("texture", picture);
            }
            if (from.doubleSided) material->Set("doubleSided", 1.0f);
            if (from.alphaMode == "MASK") material->Set("cutoff", float(from.alphaCutoff));
            if (from.alphaMode == "BLEND") material->queue = Material::kTransparent;
            materials_.push_back(std::move(material));
        }
    }

    void ReadNode(int index, int parent, int depth) {
        const tinygltf::Node& from = At(file_.nodes, index, "node");
        // A node that has its place already was reached by another way, or is its own ancestor.
        // The place is entered before the children are read, so a circle ends here.
        if (places_[size_t(index)] >= 0) Fail("an object is in two places");
        // The file's nodes are a flat list that refers to itself by numbers, so a long chain of
        // children passes the check of the text's nesting and must be stopped here.
        if (depth > Json::kMaximumDepth) Fail("it is nested too deep");
        // A parent is appended before its children, so in the content its index is smaller than
        // theirs.
        const int place = int(content_.nodes.size());
        places_[size_t(index)] = place;
        // Names from the root down, as in "Body/Arm/Hand"; clips find their nodes by these.
        paths_[size_t(index)] = (parent < 0 ? "" : paths_[size_t(parent)] + "/") + from.name;

        ModelNode node;
        node.name = from.name;
        node.parent = parent < 0 ? -1 : places_[size_t(parent)];
        const auto vector = [](const std::vector<double>& v, Vec3 otherwise) {
            return v.size() == 3 ? Vec3(float(v[0]), float(v[1]), float(v[2])) : otherwise;
        };
        node.position = Mirrored(vector(from.translation, {}));
        // Scale isn't mirrored: flipping x before and after scaling along the axes cancels out.
        node.scale = vector(from.scale, Vec3::One());
        if (const auto& r = from.rotation; r.size() == 4)
            node.rotation = Mirrored(Quat{float(r[0]), float(r[1]), float(r[2]), float(r[3])}.Normalized());
        // A matrix overrides the separate values above. It is stored column by column, so column
        // 3, the position, begins at number 12.
        if (const auto& m = from.matrix; m.size() == 16) {
            const auto column = [&](size_t i) {
                return Vec3(float(m[i * 4]), float(m[i * 4 + 1]), float(m[i * 4 + 2]));
            };
            node.position = Mirrored(column(3));
            node.rotation = Quat::Look(Mirrored(column(2)), Mirrored(column(1)));
            node.scale = {column(0).Length(), column(1).Length(), column(2).Length()};
            // Lengths are never negative, so a matrix that mirrors has to show it by its
            // determinant. Columns (-2,0,0), (0,1,0), (0,0,1) have the lengths 2, 1, 1 and the
            // determinant -2, and the scale becomes (-2, 1, 1).
            if (Dot(Cross(column(0), column(1)), column(2)) < 0) node.scale.x = -node.scale.x;
        }
        content_.nodes.push_back(std::move(node));
        for (const int child : from.children) ReadNode(child, index, depth + 1);
    }

    void ReadMesh(const tinygltf::Node& from, ModelNode& node) {
        if (from.mesh < 0) return;
        const tinygltf::Mesh& mesh = At(file_.meshes, from.mesh, "mesh");
        // The bind poses are part of the mesh, so the same mesh with another skeleton is made
        // anew; nodes that agree in both share one.
        MeshWithMaterials& made = meshes_[{from.mesh, from.skin}];
        if (!made.mesh) {
            made.mesh = MakeMesh(mesh, from.skin);
            // One material for each primitive, in the order in which `MakeMesh` adds the parts. A
            // primitive without one gets a default of its own.
            for (const tinygltf::Primitive& part : mesh.primitives)
                made.materials.push_back(part.material < 0 ? std::make_shared<Material>()
                                                           : At(materials_, part.material, "material"));
            // People change clothes: other pictures are put on them.
            if (from.skin < 0 && made.mesh->colors.empty()) TakeColors(made);
        }
        node.mesh = made.mesh;
        node.materials = made.materials;
        // A node's own weights take precedence over those of its mesh.
        for (const double weight : from.weights.empty() ? mesh.weights : from.weights)
            node.morphWeights.push_back(float(weight));
        if (from.skin < 0) return;
        // The skin's number needs no check any more: `MakeMesh` has made it for this pair of mesh
        // and skin.
        for (const int joint : file_.skins[size_t(from.skin)].joints) {
            // Bones keep the order of the skin's joints, which is also that of the bind poses and
            // what a vertex's bone numbers refer to. A joint outside of the scene has the place -1
            // and fails.
            node.bones.push_back(At(places_, joint, "bone"));
            if (node.bones.back() < 0) Fail("a bone is missing");
        }
    }

    // `materials[i]` belongs to `mesh->parts[i]`.
    struct MeshWithMaterials {
        std::shared_ptr<Mesh> mesh;
        std::vector<std::shared_ptr<Material>> materials;
    };

    /// Parts that need no picture get a material without.
    void TakeColors(MeshWithMaterials& made) {
        for (size_t i = 0; i < made.materials.size(); ++i) {
            std::shared_ptr<Material>& material = made.materials[i];
            const std::shared_ptr<Texture> picture = material->MainTexture();
            // Each part has vertices of its own, so colouring one doesn't touch the others, and a
            // part that is refused keeps its material and its picture.
            if (!picture || !TakeColorsFromChart(*made.mesh, made.mesh->parts[i], *picture)) continue;
            // The original isn't changed, as other parts may still need its picture. Looking the
            // copy up by its original lets parts that shared a material share the copy too.
            std::shared_ptr<Material>& plain = plain_[material];
            if (!plain) {
                plain = std::make_shared<Material>(*material);
                plain->Set("texture", std::shared_ptr<Texture>());
            }
            material = plain;
        }
    }

    std::shared_ptr<Mesh> MakeMesh(const tinygltf::Mesh& from, int skin) const {
        auto mesh = std::make_shared<Mesh>();
        mesh->name = from.name;
        // The poses must be there before the parts: `AddPart` reads bones only if there are some
        // and checks their numbers against them.
        if (skin >= 0) mesh->bindPoses = BindPoses(At(file_.skins, skin, "skeleton"));
        for (const tinygltf::Primitive& part : from.primitives) AddPart(*mesh, part);
        // What only some parts have is filled up for the others.
        const auto fill = [&](auto& list) {
            // A list that no part has stays empty. If a part of 4 vertices has uvs and the next of
            // 3 has none, the list grows from 4 to 7 and matches the positions again.
            if (!list.empty()) list.resize(mesh->positions.size());
        };
        fill(mesh->normals);
        fill(mesh->uvs);
        fill(mesh->colors);
        fill(mesh->influences);
        const tinygltf::Value names =
            from.extras.Has("targetNames") ? from.extras.Get("targetNames") : tinygltf::Value();
        for (size_t i = 0; i < mesh->morphs.size(); ++i) {
            // The names are optional extra data, so a morph for which there is no text simply
            // stays unnamed.
            if (names.IsArray() && i < names.ArrayLen() && names.Get(int(i)).IsString())
                mesh->morphs[i].name = names.Get(int(i)).Get<std::string>();
            fill(mesh->morphs[i].positions);
            fill(mesh->morphs[i].normals);
        }
        return mesh;
    }

    std::vector<Matrix> BindPoses(const tinygltf::Skin& skin) const {
        std::vector<Matrix> poses(skin.joints.size());
        if (skin.inverseBindMatrices < 0) return poses;
        const std::vector<float> numbers = Numbers<float>(skin.inverseBindMatrices, 16);
        // Surplus matrices are ignored, but each joint needs one, or the loop below would read
        // past the end.
        if (numbers.size() < poses.size() * 16) Fail("a skeleton has too few poses");
        // The mirror is applied on both sides of the matrix. A number in either the first row or
        // the first column changes its sign, such as the x of the translation; the one in both is
        // flipped twice and stays.
        for (size_t i = 0; i < poses.size(); ++i)
            for (size_t column = 0; column < 4; ++column)
                for (size_t row = 0; row < 4; ++row)
                    poses[i].m[column][row] =
                        numbers[i * 16 + column * 4 + row] * ((column == 0) != (row == 0) ? -1.0f : 1.0f);
        return poses;
    }

    void AddPart(Mesh& mesh, const tinygltf::Primitive& part) const {
        // A mode of -1 is one that the file didn't give, which means triangles.
        if (part.mode != TINYGLTF_MODE_TRIANGLES && part.mode != -1) Fail("it has something else than triangles");
        const auto find = [&](const std::map<std::string, int>& attributes, const char* name) {
            const auto found = attributes.find(name);
            return found == attributes.end() ? -1 : found->second;
        };
        const size_t first = mesh.positions.size();
        // Positions are required: without them `find` gives -1, and the reading fails at the
        // accessor.
        const std::vector<Vec3> positions = Directions(find(part.attributes, "POSITION"));
        const size_t count = positions.size(), end = first + count;
        const auto check = [&](size_t given) {
            if (given != count) Fail("a mesh has lists of unlike lengths");
        };
        mesh.positions.insert(mesh.positions.end(), positions.begin(), positions.end());

        if (const int index = find(part.attributes, "NORMAL"); index >= 0) {
            const std::vector<Vec3> normals = Directions(index);
            check(normals.size());
            // Earlier parts may have had no normals, so the list is first filled up to where this
            // part begins. Otherwise its normals would land on their vertices.
            mesh.normals.resize(first);
            mesh.normals.insert(mesh.normals.end(), normals.begin(), normals.end());
        }
        if (const int index = find(part.attributes, "TEXCOORD_0"); index >= 0) {
            const std::vector<float> uvs = Numbers<float>(index, 2);
            check(uvs.size() / 2);
            mesh.uvs.resize(end);
            // The file counts v from the picture's top, we count from the bottom.
            for (size_t i = 0; i < count; ++i) mesh.uvs[first + i] = {uvs[i * 2], 1 - uvs[i * 2 + 1]};
        }
        if (const int index = find(part.attributes, "COLOR_0"); index >= 0) {
            // Colours come with or without opacity; any other shape is refused by `Numbers`, which
            // then expects 4.
            const int width = At(file_.accessors, index, "accessor").type == TINYGLTF_TYPE_VEC3 ? 3 : 4;
            const std::vector<float> colors = Numbers<float>(index, width);
            check(colors.size() / size_t(width));
            mesh.colors.resize(end);
            for (size_t i = 0; i < count; ++i) {
                const float* c = &colors[i * size_t(width)];
                mesh.colors[first + i] = {Seen(double(c[0])), Seen(double(c[1])), Seen(double(c[2])),
                                          width == 4 ? c[3] : 1};
            }
        }
        // Without a skeleton the bone numbers have no meaning and are passed over. With one,
        // missing weights are an error, as -1 is no accessor.
        if (const int index = find(part.attributes, "JOINTS_0"); index >= 0 && !mesh.bindPoses.empty()) {
            const std::vector<uint32_t> bones = Numbers<uint32_t>(index, 4);
            const std::vector<float> weights = Numbers<float>(find(part.attributes, "WEIGHTS_0"), 4);
            check(bones.size() / 4);
            check(weights.size() / 4);
            mesh.influences.resize(end);
            // Runs over single influences, four to a vertex: i = 6 is slot 2 of the part's second
            // vertex.
            for (size_t i = 0; i < count * 4; ++i) {
                if (bones[i] >= mesh.bindPoses.size()) Fail("a bone is missing");
                mesh.influences[first + i / 4].bones[i % 4] = uint16_t(bones[i]);
                mesh.influences[first + i / 4].weights[i % 4] = weights[i];
            }
        }
        // Target i of each part feeds morph i of the whole mesh, so parts may have different
        // numbers of targets.
        for (size_t i = 0; i < part.targets.size(); ++i) {
            if (mesh.morphs.size() <= i) mesh.morphs.resize(i + 1);
            const auto add = [&](std::vector<Vec3>& to, const char* name) {
                const int index = find(part.targets[i], name);
                if (index < 0) return;
                const std::vector<Vec3> ways = Directions(index);
                check(ways.size());
                // Parts before this one that lack the target get default entries, as with the
                // normals.
                to.resize(first);
                to.insert(to.end(), ways.begin(), ways.end());
            };
            add(mesh.morphs[i].positions, "POSITION");
            add(mesh.morphs[i].normals, "NORMAL");
        }

        // Without indices the vertices are taken in their order, three to a triangle.
        std::vector<uint32_t> indices(count);
        std::iota(indices.begin(), indices.end(), 0u);
        if (part.indices >= 0) indices = Numbers<uint32_t>(part.indices, 1);
        if (indices.size() % 3 != 0) Fail("a triangle is not whole");
        const auto firstIndex = uint32_t(mesh.indices.size());
        // Mirroring turned the triangles around; swapping the last two corners turns them back, so
        // 0, 1, 2 becomes 0, 2, 1.
        for (size_t i = 0; i < indices.size(); i += 3)
            for (const size_t corner : {i, i + 2, i + 1}) {
                // The file counts corners within the part, so they are compared with its own count
                // and only then moved on: in a part that begins at vertex 4, corner 2 becomes 6.
                if (indices[corner] >= count) Fail("a corner is missing");
                mesh.indices.push_back(uint32_t(first) + indices[corner]);
            }
        mesh.parts.push_back({firstIndex, uint32_t(indices.size())});
    }

    void ReadClip(const tinygltf::Animation& from) {
        AnimationClip clip;
        clip.name = from.name;
        for (const tinygltf::AnimationChannel& channel : from.channels) {
            using Channel = AnimationClip::Channel;
            static const std::map<std::string, Channel> kinds{{"translation", Channel::Position},
                                                              {"rotation", Channel::Rotation},
                                                              {"scale", Channel::Scale},
                                                              {"weights", Channel::Weights}};
            const auto kind = kinds.find(channel.target_path);
            // Channels that move something unknown, or no node at all, are left out without
            // failing the file.
            if (kind == kinds.end() || channel.target_node < 0) continue;
            const tinygltf::AnimationSampler& sampler = At(from.samplers, channel.sampler, "sampler");
            AnimationClip::Track track;
            track.path = At(paths_, channel.target_node, "node");
            track.channel = kind->second;
            track.between = sampler.interpolation == "STEP"          ? AnimationClip::Between::Step
                            : sampler.interpolation == "CUBICSPLINE" ? AnimationClip::Between::Cubic
                                                                     : AnimationClip::Between::Linear;
            track.times = Numbers<float>(sampler.input, 1);
            // A cubic track has three rows for each time: the tangent in, the value and the
            // tangent out.
            const size_t rows = track.times.size() * (track.between == AnimationClip::Between::Cubic ? 3 : 1);
            // Weights are stored as single numbers, as many for each row as there are morphs;
            // their width follows from the division below.
            track.values = Numbers<float>(sampler.output, track.channel == Channel::Weights    ? 1
                                                          : track.channel == Channel::Rotation ? 4
                                                                                               : 3);
            // An empty track fails first, before the division by `rows` and before `times.back()`
            // is used. With `less_equal` as the order, equal neighbours count as unsorted, so
            // times must truly increase: 0, 0.5, 0.5 fails.
            if (rows == 0 || track.values.empty() || track.values.size() % rows != 0 ||
                !std::ranges::is_sorted(track.times, std::less_equal()))
                Fail("a clip has lists that don't fit");
            // Two times of a cubic position make 6 rows, and 18 numbers give the width 3.
            track.width = track.values.size() / rows;
            if (track.channel != Channel::Weights && track.width != (track.channel == Channel::Rotation ? 4u : 3u))
                Fail("a clip has lists that don't fit");
            // The same mirroring as for the nodes, on each row, so that the tangents of cubic
            // tracks follow their values. Scale and weights stay as they are.
            for (size_t i = 0; i < track.values.size(); i += track.width) {
                float* v = &track.values[i];
                if (track.channel == Channel::Position) v[0] = -v[0];
                if (track.channel == Channel::Rotation) v[1] = -v[1], v[2] = -v[2];
            }
            clip.length = std::max(clip.length, track.times.back());
            // This reads the track, so it has to come before the move.
            AddRest(channel.target_node, track);
            clip.tracks.push_back(std::move(track));
        }
        content_.clips.clips.push_back(std::move(clip));
    }

    /// Where the file places what the track moves.
    void AddRest(int node, const AnimationClip::Track& track) {
        using Channel = AnimationClip::Channel;
        const int place = places_[size_t(node)];
        // The insertion stands last, so only what really gets a rest track is remembered. A
        // channel that several clips move is added once.
        if (place < 0 || track.channel == Channel::Weights || !resting_.emplace(node, track.channel).second) return;
        // Taken from the finished node rather than the file, so it is already mirrored and a
        // matrix is already split up.
        const ModelNode& from = content_.nodes[size_t(place)];
        const Quat turn = from.rotation;
        const Vec3 way = track.channel == Channel::Position ? from.position : from.scale;
        // A single key at time 0. Its width is right because `ReadClip` let only 4 pass for
        // rotations and 3 for the others.
        content_.clips.rest.tracks.push_back({.path = track.path,
                                              .channel = track.channel,
                                              .times = {0},
                                              .values = track.channel == Channel::Rotation
                                                            ? std::vector{turn.x, turn.y, turn.z, turn.w}
                                                            : std::vector{way.x, way.y, way.z},
                                              .width = track.width});
    }

    const tinygltf::Model& file_;
    GltfContent content_;
    /// Nodes and channels that `rest` has.
    std::set<std::pair<int, AnimationClip::Channel>> resting_;
    // In the file's order, so that a primitive's number finds its material.
    std::vector<std::shared_ptr<Material>> materials_;
    /// Copies of materials without their pictures.
    std::map<std::shared_ptr<Material>, std::shared_ptr<Material>> plain_;
    /// By the file's number of a mesh and of its skeleton.
    std::map<std::pair<int, int>, MeshWithMaterials> meshes_;
    /// For each of the file's nodes its place in the content, -1 for one that is not in the scene, and its path.
    std::vector<int> places_;
    std::vector<std::string> paths_;
};

}  // namespace

// The parsed file is a temporary that lives until the whole expression is done, which is long
// enough for the reader's reference to it.
GltfContent ReadGltf(std::string_view bytes) { return Reader(Parse(bytes)).Read(); }

}  // namespace engine
