#pragma once

#include "platform/world.h"

namespace stage {
struct Air;
}

namespace M::Common {

struct SceneLightMapData {
    std::string lightmapFar, lightmapNear; // pictures: its colour, and where the light comes from
};

/// Everything else that colours a scene.
struct SceneRendering {
    /// What the stage knows of it: the light on what lies in shade, and the fog.
    void Colour(stage::Air& air) const;

    glm::vec3 ambientSkyColor { 0.21f, 0.23f, 0.26f }, ambientEquatorColor { 0.11f, 0.13f, 0.13f },
        ambientGroundColor { 0.05f, 0.04f, 0.04f };
    glm::vec3 ambientLight { 0.21f, 0.23f, 0.26f };
    float ambientIntensity = 1;
    int32_t ambientMode = 0;
    std::string ambientProbe, customReflection, skybox;
    int32_t defaultReflectionMode = 0, defaultReflectionResolution = 128, reflectionBounces = 1;
    float reflectionIntensity = 1;
    float flareFadeSpeed = 3, flareStrength = 1, haloStrength = 0.5f;
    bool fog = false;
    int32_t fogMode = 3;
    glm::vec3 fogColor { 0.5f };
    float fogDensity = 0.01f, fogStartDistance = 0, fogEndDistance = 300;
};

/// How a scene is lit.
struct SceneLightMapInfo {
    std::vector<Ptr<SceneLightMapData>> lightmaps;
    int32_t lightmapsMode = 0;
    std::string lightProbes;
    SceneRendering rendering;
};

class LoadSceneLightMapInfo;

/// How the world is lit now. The stage takes its colours from here; there are no pictures of light yet. A service of
/// the world.
class SceneLight : public SceneLightMapInfo {
public:
    explicit SceneLight(World& world)
        : world_(world)
    {
    }

    /// Scenes come and go in any order; what is left of them lies over the program's own light.
    void Add(LoadSceneLightMapInfo& scene);
    void Remove(const LoadSceneLightMapInfo& scene);

private:
    void Mix();

    World& world_;
    std::vector<Ref<LoadSceneLightMapInfo>> scenes_;
};

/// Something that was lit beforehand, below the LoadSceneLightMapInfo of its scene.
class LightmapInfo : public Component {
public:
    int32_t lightmapIndex = 0; // among those of its scene
    glm::vec4 lightmapScaleOffset { 1, 1, 0, 0 };
    Ptr<SceneLightMapData> lightmap; // while its scene is there
};

/// A scene brings its light, and takes it away when it goes.
class LoadSceneLightMapInfo : public Component {
public:
    void LoadSettings(SceneLightMapInfo& light) const;

    bool overrideLightmapsMode = false, overrideLightMaps = false, addToLightMaps = false, overrideProbes = false, overrideRenders = false;
    std::vector<SceneLightMapData> sceneLightMaps;
    int32_t lightmapsMode = 0;
    std::string lightProbes;
    SceneRendering rendering;

private:
    void OnStart() override;
    void OnDestroy() override { world.Get<SceneLight>().Remove(*this); }

    std::vector<Ptr<SceneLightMapData>> lightmaps_;
};

}
