/*
 * Combines the light settings of the open scenes and passes the result to the 3D stage. When a
 * scene's component starts, it hands out its precomputed lights to the parts below it and
 * registers with SceneLight; when it is destroyed, it undoes both. Each change makes SceneLight
 * start again from the defaults and let the registered scenes write their settings in order of
 * registration. The stage receives a function that holds its own copy of the combined colours and
 * applies them to a scenery's Air.
 */
#include "core/scene/scenelight.h"

#include "platform/stage/set.h"
#include "platform/text/settings.h"

DESCRIBE(M::Common::SceneRendering, ambientSkyColor, ambientEquatorColor, ambientGroundColor, ambientLight, ambientIntensity, ambientMode,
    ambientProbe, skybox, reflectionIntensity, flareStrength, haloStrength, fog, fogMode, fogColor, fogDensity, fogStartDistance,
    fogEndDistance)
DESCRIBE(M::Common::LightmapInfo, lightmapIndex)
DESCRIBE(M::Common::LoadSceneLightMapInfo, overrideLightmapsMode, overrideLightMaps, addToLightMaps, overrideProbes, overrideRenders,
    sceneLightMaps, lightmapsMode, lightProbes, rendering)

namespace M::Common {

namespace {

/// Returns the light, sky and fog of a scenery. They are cached, because this is called in each frame.
const stage::Air& AirOf(const std::string& scenery)
{
    // Shared by all callers and never emptied. References to entries of a std::map stay valid when
    // others are added, so the result can be returned by reference.
    static std::map<std::string, stage::Air> known;
    const auto found = known.find(scenery);
    return found != known.end() ? found->second
                                : known.emplace(scenery, stage::MakeScenery(stage::sceneries.Get(scenery)).air).first->second;
}

}

SceneLightMapData SceneLightMapData::Read(std::string_view text)
{
    // Both limits handle a text without a space: "abc" gives the position 3, so the first name is
    // "abc" and the second is empty. "ab cd" is split at 2 into "ab" and "cd".
    const size_t space = std::min(text.find(' '), text.size());
    return { std::string(text.substr(0, space)), std::string(text.substr(std::min(space + 1, text.size()))) };
}

SceneRendering SceneRendering::Read(std::string_view text)
{
    SceneRendering made;
    for (const text::Line& line : text::ReadLines(fmt::format("rendering {}", text), "a scene"))
        text::Settings(Class::Of<SceneRendering>(), line, 1).To(made);
    return made;
}

std::string SceneRendering::Write() const
{
    std::string text;
    // Texts are written without JSON quotes, and lists lose their brackets, so [a,b,c] becomes
    // a,b,c. Empty values are left out; the text fields are empty by default, so reading restores
    // them.
    for (const auto& [name, value] : WriteRecord(typeid(SceneRendering), this).as_object()) {
        std::string written = value.is_string() ? std::string(value.get_string()) : json::serialize(value);
        std::erase_if(written, [](char c) { return c == '[' || c == ']'; });
        if (!written.empty())
            text += fmt::format("{}{}={}", text.empty() ? "" : " ", std::string_view(name), written);
    }
    return text;
}

// Changes `air` in place, and some values are scaled from what it already contains. Applying this
// twice to the same Air would therefore scale the halo twice.
void SceneRendering::Colour(stage::Air& air) const
{
    // Only the sky's colours and the sun's direction come from the other scenery here; its ambient
    // light is handled separately below.
    if (!skybox.empty()) {
        const stage::Air& sky = AirOf(skybox);
        air.top = sky.top;
        air.middle = sky.middle;
        air.low = sky.low;
        air.sunWay = sky.sunWay;
    }
    const auto light = [&](glm::vec3 sky, glm::vec3 sides, glm::vec3 ground) {
        air.shade = sky * ambientIntensity;
        air.side = sides * ambientIntensity;
        air.bounce = ground * ambientIntensity;
    };
    // Used only if the mode is neither Trilight nor Flat. With an empty name, the light already in
    // `air` is scaled: a shade of 0.4 with an intensity of 0.5 becomes 0.2.
    const std::string& lightOf = ambientMode == Custom ? ambientProbe : skybox;
    if (ambientMode == Trilight)
        light(ambientSkyColor, ambientEquatorColor, ambientGroundColor);
    else if (ambientMode == Flat)
        light(ambientLight, ambientLight, ambientLight);
    else if (const stage::Air from = lightOf.empty() ? air : AirOf(lightOf); true)
        light(from.shade, from.side, from.bounce);
    air.reflection = reflectionIntensity;
    air.flare = flareStrength;
    // Relative to the default of 0.5, which leaves the scenery's halo as it is; 0.25 halves it.
    air.halo *= haloStrength / SceneRendering().haloStrength;
    air.fogColor = glm::vec4(fogColor, fog ? 1 : 0);
    // Density counts only for the exponential modes. Linear fog gets 0 and depends on the
    // distances below.
    air.fogDensity = fog && fogMode != Linear ? fogDensity : 0;
    air.isFogSquared = fogMode == ExponentialSquared;
    air.fogFrom = fog ? fogStartDistance : stage::Air::Clear;
    air.fogTo = fog ? fogEndDistance : 2 * stage::Air::Clear;
}

void SceneLight::Add(LoadSceneLightMapInfo& scene)
{
    scenes_.push_back(scene);
    Mix();
}

void SceneLight::Remove(const LoadSceneLightMapInfo& scene)
{
    // Also drops references whose component is gone, because Mix uses each entry without a check.
    std::erase_if(scenes_, [&](const auto& each) { return !each || each.Get() == &scene; });
    Mix();
}

/// Combines the settings of all scenes. If two scenes have the same setting, the later one counts.
void SceneLight::Mix()
{
    // Resets only the inherited settings, not the list of scenes. Without this, settings of a
    // removed scene would remain, and lights that scenes append would pile up with each call.
    static_cast<SceneLightMapInfo&>(*this) = {};
    for (const auto& scene : scenes_)
        scene->LoadSettings(*this);
    // If no scene overrides the rendering, the stage gets an empty function. Otherwise the default
    // colours would replace those of the scenery.
    const bool isColoured = std::ranges::any_of(scenes_, [](const auto& scene) { return scene->overrideRenders; });
    auto& lighting = world_.Get<stage::Lighting>();
    lighting.air = isColoured ? [colours = rendering](stage::Air& air) { colours.Colour(air); } : std::function<void(stage::Air&)>();
    lighting.probes = lightProbes;
}

void LightmapInfo::Take(Ptr<SceneLightMapData> light)
{
    lightmap = light;
    if (const auto set = object->Find<stage::Set>())
        set->light = light ? light->lightmapFar : "";
}

/// Gives the parts of the scene their light, and adds the scene's settings to the world.
void LoadSceneLightMapInfo::OnStart()
{
    // The parts and SceneLight share these objects. Their order must match `sceneLightMaps`,
    // because `lightmapIndex` counts in it.
    for (const SceneLightMapData& map : sceneLightMaps)
        lightmaps_.push_back(New<SceneLightMapData>(map));
    if (overrideLightMaps || addToLightMaps) {
        for (const auto& lit : object->FindAll<LightmapInfo>(::Look::Everywhere)) {
            // A part with an index outside the list, such as -1, keeps the light it has.
            if (lit->lightmapIndex >= 0 && size_t(lit->lightmapIndex) < lightmaps_.size())
                lit->Take(lightmaps_[size_t(lit->lightmapIndex)]);
        }
    }
    // Must come after `lightmaps_` is filled, because Add calls LoadSettings at once.
    world.Get<SceneLight>().Add(*this);
}

/// Takes the light from these parts, and the settings from the world.
void LoadSceneLightMapInfo::OnDestroy()
{
    for (const auto& lit : object->FindAll<LightmapInfo>(::Look::Everywhere))
        lit->Take(nullptr);
    world.Get<SceneLight>().Remove(*this);
}

void LoadSceneLightMapInfo::LoadSettings(SceneLightMapInfo& light) const
{
    if (overrideRenders)
        light.rendering = rendering;
    // Replacing wins if both flags are set. Appending puts this scene's lights behind those of
    // earlier scenes, so `lightmapIndex` doesn't apply to the combined list.
    if (overrideLightMaps)
        light.lightmaps = lightmaps_;
    else if (addToLightMaps)
        light.lightmaps.insert(light.lightmaps.end(), lightmaps_.begin(), lightmaps_.end());
    if (overrideLightmapsMode)
        light.lightmapsMode = lightmapsMode;
    if (overrideProbes)
        light.lightProbes = lightProbes;
}

}
