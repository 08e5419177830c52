#include "engine/graphics/Program.h"

#include "engine/graphics/GpuHandle.h"
#include "engine/graphics/Screen.h"

#include <epoxy/gl.h>

#include <map>
#include <stdexcept>
#include <string>
#include <utility>

namespace tess {

namespace {

constexpr char lamps[] = R"(
uniform vec4 lights[4];         // place, 1 / range
uniform vec3 lightColors[4];    // black for missing lights, since a loop that may end early is slower

vec3 lamplight(vec3 place, vec3 normal) {
    vec3 sum = vec3(0);
    for (int i = 0; i < 4; ++i) {
        vec3 way = lights[i].xyz - place;
        float far = dot(way, way) * lights[i].w * lights[i].w;
        float near = max(1.0 - far, 0.0);
        float facing = dot(normal, way) * inversesqrt(max(dot(way, way), 1e-4));
        sum += lightColors[i] * (near * near * max(facing * 0.7 + 0.3, 0.0));
    }
    return sum;
}
)";

constexpr char vertexStage[] = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 uv;        // z: the tile
layout(location = 2) in vec3 normal;
layout(location = 3) in vec4 corner;    // colour; on atlases the arriving light, with its share in alpha
layout(location = 4) in float bone;

uniform mat4 toClip;                    // from the object's space; with bones from the world
uniform mat4 toWorld;
uniform vec4 uvPlace;                   // offset, scale
uniform vec4 color;
uniform vec3 shade, sun;
uniform vec3 arriving;                  // light that arrives at the object
uniform float outline;
#ifdef followsBones
uniform mat4 bones[32];
#endif

out vec3 texel;    // z: the tile
out vec4 tone;
#ifdef pixelLights
out vec3 place, facing, bare;
#endif

// Brightness of a surface by its normal; it changes smoothly while a box turns.
float brightness(vec3 normal) {
    vec3 towards = vec3(0.92, 1.0, 0.86), away = vec3(0.74, 0.55, 0.66);
    return dot(normal * normal, mix(away, towards, step(0.0, normal)));
}

void main() {
#ifdef followsBones
    mat4 toWorld = bones[int(bone)];
    vec4 world = toWorld * vec4(position + normal * outline, 1.0);
    gl_Position = toClip * world;
#else
    gl_Position = toClip * vec4(position + normal * outline, 1.0);
#ifdef isLit
    vec4 world = toWorld * vec4(position, 1.0);
#endif
#endif
    texel = vec3(uv.xy * uvPlace.zw + uvPlace.xy, uv.z);
    vec3 light = vec3(1);
#ifdef isLit
    vec3 worldNormal = normalize(mat3(toWorld) * normal);
#ifdef tiledTexture
    light = mix(vec3(1.1), mix(shade, sun, corner.rgb * arriving * brightness(worldNormal)), corner.a);
    vec4 surface = color;
#else
    light = mix(shade, sun, brightness(worldNormal));
    vec4 surface = color * corner;
#endif
    vec3 dark = clamp(1.3 - light, 0.25, 1.0);    // lamps add little where the sun shines
#ifdef pixelLights
    place = world.xyz;
    facing = worldNormal;
    bare = surface.rgb * dark;
#else
    light += dark * lamplight(world.xyz, worldNormal);
#endif
    tone = vec4(surface.rgb * light, surface.a);
#else
    tone = color * corner;
#endif
}
)";

constexpr char pixelStage[] = R"(
in vec3 texel;
in vec4 tone;
#ifdef pixelLights
in vec3 place, facing, bare;
#endif
#ifdef tiledTexture
uniform mediump sampler2DArray picture;
#endif
#ifdef flatTexture
uniform sampler2D picture;
#endif
uniform bool arePanes;
uniform float fog;
uniform vec3 fogColor;
out vec4 result;

void main() {
    vec4 seen = tone;
#ifdef pixelLights
    seen.rgb += bare * lamplight(place, facing);
#endif
#ifdef tiledTexture
    seen *= texture(picture, texel);
#endif
#ifdef flatTexture
    seen *= texture(picture, texel.xy);
#endif
#ifdef hasHoles
    if ((seen.a < 0.5) != arePanes) discard;
#endif
#ifdef hasFog
    // The air is clear for a long way, then the fog thickens quickly.
    float thick = fog / gl_FragCoord.w;
    thick *= thick;
    thick *= thick;
    seen.rgb = mix(seen.rgb, fogColor, thick / (1.0 + thick));
#endif
    result = seen;
}
)";

constexpr std::pair<ProgramTrait, const char*> traitNames[] = {
    {flatTexture, "flatTexture"},   {tiledTexture, "tiledTexture"},
    {followsBones, "followsBones"}, {isLit, "isLit"},
    {hasHoles, "hasHoles"},         {hasFog, "hasFog"},
    {pixelLights, "pixelLights"}};

uint32_t compile(GLenum stage, const std::string& source) {
    uint32_t shader = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    return shader;
}

// Many drivers compile in the background until somebody asks how it went.
Program begin(uint32_t traits) {
    std::string head = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
    for (auto [trait, name] : traitNames) {
        if (traits & trait) head += std::string("#define ") + name + "\n";
    }
    const bool hasCornerLights = traits & isLit && !(traits & pixelLights);
    Program program;
    program.id = glCreateProgram();
    program.stages = {compile(GL_VERTEX_SHADER, head + (hasCornerLights ? lamps : "") + vertexStage),
                      compile(GL_FRAGMENT_SHADER, head + (traits & pixelLights ? lamps : "") + pixelStage)};
    for (uint32_t stage : program.stages) glAttachShader(program.id, stage);
    glLinkProgram(program.id);
    return program;
}

void finish(Program& program) {
    GLint fine;
    glGetProgramiv(program.id, GL_LINK_STATUS, &fine);
    if (!fine) {
        std::string why;
        char log[1000] = "";
        for (uint32_t stage : program.stages) {
            glGetShaderInfoLog(stage, sizeof log, nullptr, log);
            why += log;
        }
        throw std::runtime_error("a shader does not compile or link: " + why);
    }
    for (uint32_t stage : program.stages) {    // shaders can be deleted once the program is linked
        glDetachShader(program.id, stage);
        glDeleteShader(stage);
    }
    program.stages = {};
    auto uniform = [&](const char* name) { return glGetUniformLocation(program.id, name); };
    program.toClip = uniform("toClip");
    program.toWorld = uniform("toWorld");
    program.bones = uniform("bones");
    program.uvPlace = uniform("uvPlace");
    program.color = uniform("color");
    program.shade = uniform("shade");
    program.sun = uniform("sun");
    program.fog = uniform("fog");
    program.fogColor = uniform("fogColor");
    program.lights = uniform("lights");
    program.lightColors = uniform("lightColors");
    program.arriving = uniform("arriving");
    program.outline = uniform("outline");
    program.arePanes = uniform("arePanes");
}

std::map<uint32_t, Program>& programs() {
    static std::map<uint32_t, Program> programs;
    static uint32_t madeFor = 0;
    if (std::exchange(madeFor, GpuHandle::context) != GpuHandle::context) programs.clear();
    return programs;
}

// Those that most battles need.
constexpr uint32_t ofWorld = tiledTexture | isLit | hasFog;
constexpr uint32_t usual[] = {ofWorld,
                              ofWorld | hasHoles,
                              ofWorld | followsBones,
                              ofWorld | pixelLights,
                              ofWorld | hasHoles | pixelLights,
                              ofWorld | followsBones | pixelLights,
                              flatTexture | hasFog,
                              flatTexture | isLit | hasFog,
                              followsBones};

}

void Program::prepareNext() {
    for (uint32_t traits : usual) {
        const bool isUnused = traits & pixelLights && screen().isSoftware();
        if (isUnused || programs().contains(traits)) continue;
        programs().emplace(traits, begin(traits));
        return;
    }
}

const Program& Program::with(uint32_t traits) {
    auto found = programs().find(traits);
    if (found == programs().end()) found = programs().emplace(traits, begin(traits)).first;
    if (found->second.stages[0]) finish(found->second);
    glUseProgram(found->second.id);
    return found->second;
}

}
