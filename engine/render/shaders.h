/*
 * Holds GLSL sources in pairs: meshes with light and shadows, bare depth for the shadow map, and
 * flat things. The texts carry no #version line, no default precision and none of the switches, so
 * these have to be put in front when a program is built, with the same switches for both halves of
 * a pair. SHADOWS shows only together with LIT, because it just scales the sunlight, and it fades
 * out over the map's outer tenth: 0.95 of the way to the edge is half faded. Colours come out
 * premultiplied by alpha, and pictures are taken to be so too.
 */
#pragma once

namespace engine::shaders {

/// Meshes, already placed in the world. PICTURE, LIT, SHADOWS and CUTOFF switch parts on; QUICK gives shadows somewhat
/// harder edges for half of the looks.
inline constexpr const char* kMeshVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec2 uv;
layout(location = 3) in vec4 color;
uniform mat4 toClip;
out vec4 tint;
#ifdef PICTURE
out vec2 pictureAt;
#endif
#ifdef LIT
uniform vec3 toSun;
out vec2 facing;  // towards the sun, towards the sky
#endif
#ifdef SHADOWS
uniform mat4 toShadow;
uniform float lift;
out vec3 shadowAt;
#endif

void main() {
    gl_Position = toClip * vec4(position, 1.0);
    tint = color;
#ifdef PICTURE
    pictureAt = uv;
#endif
#ifdef LIT
    facing = vec2(dot(normal.xyz, toSun), normal.y);
#endif
#ifdef SHADOWS
    shadowAt = (toShadow * vec4(position + normal.xyz * lift, 1.0)).xyz;
#endif
}
)";

/// Light is added up linearly and then turned into the screen's scale; surface colours are in that scale already, so
/// only the light needs the turn.
inline constexpr const char* kMeshFragment = R"(
in vec4 tint;
out vec4 color;
#ifdef PICTURE
uniform sampler2D picture;
in vec2 pictureAt;
#endif
#ifdef LIT
uniform vec3 sun;
uniform vec3 sky;
uniform vec3 ambient;
in vec2 facing;
#endif
#ifdef SHADOWS
uniform sampler2DShadow shadows;
uniform float texel;
in vec3 shadowAt;

float Sunlit() {
    // Looks of 2 by 2 texels each, some texels apart, and further where the pixel reaches further.
    vec3 at = vec3(shadowAt.xy, min(shadowAt.z, 1.0));
    vec3 across = dFdx(shadowAt), along = dFdy(shadowAt);
    vec3 reach = dot(across.xy, across.xy) > dot(along.xy, along.xy) ? across : along;
    reach *= max(0.25 - texel * 0.5 / max(length(reach.xy), 1e-9), 0.0);
#ifdef QUICK
    float lit = 0.5 * (texture(shadows, at - vec3(0.5, 0.5, 0.0) * texel - reach) +
                       texture(shadows, at + vec3(0.5, 0.5, 0.0) * texel + reach));
#else
    float lit = 0.25 * (texture(shadows, at + vec3(-0.25, -0.75, 0.0) * texel - reach * 1.5) +
                        texture(shadows, at + vec3(0.75, -0.25, 0.0) * texel - reach * 0.5) +
                        texture(shadows, at + vec3(0.25, 0.75, 0.0) * texel + reach * 0.5) +
                        texture(shadows, at + vec3(-0.75, 0.25, 0.0) * texel + reach * 1.5));
#endif
    vec2 side = abs(shadowAt.xy * 2.0 - 1.0);
    return mix(lit, 1.0, clamp(max(side.x, side.y) * 10.0 - 9.0, 0.0, 1.0));
}
#endif
#ifdef CUTOFF
uniform float cutoff;
#endif

void main() {
    vec4 surface = vec4(tint.rgb * tint.a, tint.a);
#ifdef PICTURE
    surface *= texture(picture, pictureAt);
#endif
#ifdef CUTOFF
    if (surface.a < cutoff) discard;
    surface = vec4(surface.rgb / surface.a, 1.0);
#endif
#ifdef LIT
    vec2 faces = gl_FrontFacing ? facing : -facing;
    float sunlight = max(faces.x, 0.0);
#ifdef SHADOWS
    sunlight *= Sunlit();
#endif
    vec3 light = sun * sunlight + sky * (0.85 + 0.15 * faces.y) + ambient;
    surface.rgb *= sqrt(light);
#endif
    color = surface;
}
)";

// Takes vertices already placed in the world and reads the position from location 0, as the mesh
// shader does, so the same vertex buffers serve both. A change of that location there has to be
// made here too.
inline constexpr const char* kDepthVertex = R"(
layout(location = 0) in vec3 position;
uniform mat4 toClip;
void main() { gl_Position = toClip * vec4(position, 1.0); }
)";
// Writes no colour, since depth is stored without any help from the shader. Nothing is discarded
// either, so a triangle casts its whole shape, whatever its picture would cut out.
inline constexpr const char* kDepthFragment = "void main() {}";

/// Widgets, particles, skies and pictures.
inline constexpr const char* kFlatVertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 clip;  // where in the clip rectangle, -1..1, and how sharp its edges are
uniform mat4 toClip;
out vec2 pictureAt;
out vec4 tint;
out vec4 clipAt;

void main() {
    gl_Position = toClip * vec4(position, 1.0);
    pictureAt = uv;
    tint = vec4(color.rgb * color.a, color.a);
    clipAt = clip;
}
)";
// The clip factor fades the edge instead of cutting it hard: with a sharpness of 20, a place at
// 0.9 gives 0.1 * 20 = 2, held to 1, while 0.98 gives 0.4 and anything beyond 1 gives 0. It scales
// all four channels because the colours are premultiplied.
inline constexpr const char* kFlatFragment = R"(
uniform sampler2D picture;
in vec2 pictureAt;
in vec4 tint;
in vec4 clipAt;
out vec4 color;

void main() {
    vec2 inside = clamp((1.0 - abs(clipAt.xy)) * clipAt.zw, 0.0, 1.0);
    // Down to half its size a picture needs no smaller copy and is sharper without.
    color = texture(picture, pictureAt, -0.5) * tint * (inside.x * inside.y);
}
)";

}  // namespace engine::shaders
