#pragma once

#include "platform/world.h"

namespace stage {
struct Air;
}

namespace M::Common {

/// Light that was computed before the scene is shown. It is the name of the scenery whose lamps and shadows are used. A second name, for
/// the direction of the light, is read but not needed, because meshes store which way they face.
struct SceneLightMapData {
    /// Reads one name or two.
    static SceneLightMapData Read(std::string_view text);
    std::string Write() const { return lightmapNear.empty() ? lightmapFar : lightmapFar + " " + lightmapNear; }

    std::string lightmapFar, lightmapNear;
};

/// Other settings for light and colours in a scene.
struct SceneRendering {
    enum Ambient : int32_t { Skybox, Trilight, Flat = 3, Custom };
    enum Fog : int32_t { Linear = 1, Exponential, ExponentialSquared };

    /// Reads settings such as "fog=true fogMode=2". Those that the text doesn't name keep the defaults below.
    static SceneRendering Read(std::string_view text);
    /// Returns the settings as a text that `Read` accepts.
    std::string Write() const;

    /// Applies these settings to the light, sky and fog of a scenery.
    void Colour(stage::Air& air) const;

    glm::vec3 ambientSkyColor { 0.21f, 0.23f, 0.26f }, ambientEquatorColor { 0.11f, 0.13f, 0.13f },
        ambientGroundColor { 0.05f, 0.04f, 0.04f };
    glm::vec3 ambientLight { 0.21f, 0.23f, 0.26f };
    float ambientIntensity = 1;
    int32_t ambientMode = Skybox; // where ambient light comes from: the sky, the three colours above, `ambientLight`, or `ambientProbe`
    std::string ambientProbe, skybox; // names of sceneries; if empty, the scene's own is used
    float reflectionIntensity = 1; // how strongly water reflects the sky
    float flareStrength = 1, haloStrength = 0.5f; // strength of the sun's flare, and of the glow around lamps
    bool fog = false;
    int32_t fogMode = ExponentialSquared;
    glm::vec3 fogColor { 0.5f };
    float fogDensity = 0.01f, fogStartDistance = 0, fogEndDistance = 300;
};

/// All light settings of a scene.
struct SceneLightMapInfo {
    std::vector<Ptr<SceneLightMapData>> lightmaps;
    int32_t lightmapsMode = 0;
    std::string lightProbes; // the scenery whose lamps and shadows affect moving figures
    SceneRendering rendering;
};

class LoadSceneLightMapInfo;

/// The current light of the world, combined from all open scenes, and passed on to the 3D stage. A service of the world.
class SceneLight : public SceneLightMapInfo {
public:
    explicit SceneLight(World& world)
        : world_(world)
    {
    }

    /// Add and remove a scene's light, in any order. Later scenes override earlier ones, and where no scene has a setting, the default
    /// counts.
    void Add(LoadSceneLightMapInfo& scene);
    void Remove(const LoadSceneLightMapInfo& scene);

private:
    void Mix();

    World& world_;
    std::vector<Ref<LoadSceneLightMapInfo>> scenes_;
};

/// Marks a part of a scene whose light was computed in advance. It must be below the LoadSceneLightMapInfo of its scene.
class LightmapInfo : public Component {
public:
    /// Gives this part of the scene a light that was computed in advance, or none for null.
    void Take(Ptr<SceneLightMapData> light);

    int32_t lightmapIndex = 0; // index in the scene's list of lights
    Ptr<SceneLightMapData> lightmap; // null after the scene was closed
};

/// Adds the light of its scene to the world, and removes it when the scene is closed.
class LoadSceneLightMapInfo : public Component {
public:
    /// Applies this scene's settings to `light`. The members below decide which ones are replaced.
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
