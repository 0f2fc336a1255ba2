#include "core/scenelight.h"

DESCRIBE(M::Common::SceneLightMapData, lightmapFar, lightmapNear)
DESCRIBE(M::Common::SceneRendering, ambientSkyColor, ambientEquatorColor, ambientGroundColor, ambientLight, ambientIntensity, ambientMode,
    ambientProbe, customReflection, skybox, defaultReflectionMode, defaultReflectionResolution, reflectionBounces, reflectionIntensity,
    flareFadeSpeed, flareStrength, haloStrength, fog, fogMode, fogColor, fogDensity, fogStartDistance, fogEndDistance)
DESCRIBE(M::Common::LightmapInfo, lightmapIndex, lightmapScaleOffset)
DESCRIBE(M::Common::LoadSceneLightMapInfo, overrideLightmapsMode, overrideLightMaps, addToLightMaps, overrideProbes, overrideRenders,
    sceneLightMaps, lightmapsMode, lightProbes, rendering)

namespace M::Common {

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
    static_cast<LightValues&>(*this) = {};
    for (const auto& scene : scenes_)
        scene->LoadSettings(*this);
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

void LoadSceneLightMapInfo::LoadSettings(LightValues& light) const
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
