#include "core/scene/scenelight.h"

#include "platform/stage/set.h"

DESCRIBE(M::Common::SceneLightMapData, lightmapFar, lightmapNear)
DESCRIBE(M::Common::SceneRendering, ambientSkyColor, ambientEquatorColor, ambientGroundColor, ambientLight, ambientIntensity, ambientMode,
    ambientProbe, customReflection, skybox, defaultReflectionMode, defaultReflectionResolution, reflectionBounces, reflectionIntensity,
    flareFadeSpeed, flareStrength, haloStrength, fog, fogMode, fogColor, fogDensity, fogStartDistance, fogEndDistance)
DESCRIBE(M::Common::LightmapInfo, lightmapIndex, lightmapScaleOffset)
DESCRIBE(M::Common::LoadSceneLightMapInfo, overrideLightmapsMode, overrideLightMaps, addToLightMaps, overrideProbes, overrideRenders,
    sceneLightMaps, lightmapsMode, lightProbes, rendering)

namespace M::Common {

void SceneRendering::Colour(stage::Air& air) const
{
    air.shade = ambientSkyColor * ambientIntensity;
    air.bounce = ambientGroundColor * ambientIntensity;
    if (fog) {
        air.low = fogColor;
        air.fogFrom = fogStartDistance;
        air.fogTo = fogEndDistance;
    } else {
        air.fogFrom = stage::Air::Clear;
        air.fogTo = 2 * stage::Air::Clear;
    }
}

void SceneLight::Add(LoadSceneLightMapInfo& scene)
{
    scenes_.push_back(scene);
    Mix();
}

void SceneLight::Remove(const LoadSceneLightMapInfo& scene)
{
    std::erase_if(scenes_, [&](const auto& each) { return !each || each.Get() == &scene; });
    Mix();
}

void SceneLight::Mix()
{
    static_cast<SceneLightMapInfo&>(*this) = {};
    for (const auto& scene : scenes_)
        scene->LoadSettings(*this);
    const bool isColoured = std::ranges::any_of(scenes_, [](const auto& scene) { return scene->overrideRenders; });
    if (const auto set = world_.Find<stage::Set>())
        set->weather = isColoured ? [colours = rendering](stage::Air& air) { colours.Colour(air); } : std::function<void(stage::Air&)>();
}

void LoadSceneLightMapInfo::OnStart()
{
    for (const SceneLightMapData& map : sceneLightMaps)
        lightmaps_.push_back(New<SceneLightMapData>(map));
    for (const auto& lit : object->FindAll<LightmapInfo>(::Look::Everywhere)) {
        if (lit->lightmapIndex >= 0 && size_t(lit->lightmapIndex) < lightmaps_.size())
            lit->lightmap = lightmaps_[size_t(lit->lightmapIndex)];
    }
    world.Get<SceneLight>().Add(*this);
}

void LoadSceneLightMapInfo::LoadSettings(SceneLightMapInfo& light) const
{
    if (overrideRenders)
        light.rendering = rendering;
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
