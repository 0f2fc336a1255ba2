#pragma once

#include "platform/world.h"

namespace stage {
struct Air;
}

namespace M::Common {

/// Light that was worked out before the scene is seen: by name, the scenery whose lamps and shadows it is made of. Each corner of a mesh
/// keeps the direction that it faces, so the second picture, which tells where the light comes from, isn't needed.
struct SceneLightMapData {
    /// One name, or two.
    static SceneLightMapData Read(std::string_view text);
    std::string Write() const { return lightmapNear.empty() ? lightmapFar : lightmapFar + " " + lightmapNear; }

    std::string lightmapFar, lightmapNear;
};

/// Everything else that colours a scene.
struct SceneRendering {
    enum Ambient : int32_t { Skybox, Trilight, Flat = 3, Custom };
    enum Fog : int32_t { Linear = 1, Exponential, ExponentialSquared };

    /// As content texts write their settings: "fog=true fogMode=2". What isn't named is as below.
    static SceneRendering Read(std::string_view text);
    std::string Write() const;

    /// Changes what the scenery says of light, sky and fog.
    void Colour(stage::Air& air) const;

    glm::vec3 ambientSkyColor { 0.21f, 0.23f, 0.26f }, ambientEquatorColor { 0.11f, 0.13f, 0.13f },
        ambientGroundColor { 0.05f, 0.04f, 0.04f };
    glm::vec3 ambientLight { 0.21f, 0.23f, 0.26f };
    float ambientIntensity = 1;
    int32_t ambientMode = Skybox; // that of the sky, the three colours above, `ambientLight`, or that of `ambientProbe`
    std::string ambientProbe, skybox; // sceneries; without a name, the scene's own
    float reflectionIntensity = 1; // of the sky in the water
    float flareStrength = 1, haloStrength = 0.5f; // of the sun and of lamps
    bool fog = false;
    int32_t fogMode = ExponentialSquared;
    glm::vec3 fogColor { 0.5f };
    float fogDensity = 0.01f, fogStartDistance = 0, fogEndDistance = 300;
};

/// How a scene is lit.
struct SceneLightMapInfo {
    std::vector<Ptr<SceneLightMapData>> lightmaps;
    int32_t lightmapsMode = 0;
    std::string lightProbes; // the scenery whose lamps and shadows fall on who moves
    SceneRendering rendering;
};

class LoadSceneLightMapInfo;

/// How the world is lit now, by the scenes that are there. The stage is told. A service of the world.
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

/// Stands beside a view of the world that was lit beforehand, below the LoadSceneLightMapInfo of its scene.
class LightmapInfo : public Component {
public:
    /// Its view gets this light, or none.
    void Take(Ptr<SceneLightMapData> light);

    int32_t lightmapIndex = 0; // among those of its scene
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
    void OnDestroy() override;

    std::vector<Ptr<SceneLightMapData>> lightmaps_;
};

}
