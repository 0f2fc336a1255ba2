#pragma once

#include "platform/gameobject.h"
#include "platform/hold.h"

#include <bit>

namespace stage {
class Body;
class Eye;
}
namespace task {
class BehaviourTree;
}
namespace walk {
class Ground;
}

/// Small components that templates and scenes use.
namespace M::Common {

/// Lists the scenes and templates that a stage needs, so that they can be loaded together.
class AssetLink : public Component {
public:
    std::vector<std::string> sceneAssetLink, assetLink;
    /// Returns the first scene, or an empty text.
    std::string StartScene() const { return sceneAssetLink.empty() ? "" : sceneAssetLink.front(); }
};

/// Marks a named part of a character, so that code finds it: TransformExtensions::SearchComponent<FindScenodeMark>(...).
class FindScenodeMark : public Component { };

/// Shows or hides its object when that is created. ShowAll is called when the battle starts: it shows the objects hidden in this way below
/// an object tagged "DialogueParent".
class InstantiateSetActive : public Component {
public:
    bool m_active = false, destroyOnAwake = true;
    bool DoAwake = false; // whether OnCreate has been called

    static void ShowAll(World& world);

private:
    void OnCreate() override;
};

/// Copies the settings of another camera to its own, at once or gradually.
class AutoCameraAttributeClone : public Component {
public:
    static constexpr int Order = 900; // after the components that move cameras, and before those that are placed relative to them

    /// Copies the chosen settings of the camera `F_Camera` to `M_Camera`, at first gradually if there is a `fadeInTime`. The owner must
    /// call it in each frame if `autoDoLateUpdate` is false.
    void DoLateUpdate();

    Ref<stage::Eye> F_Camera, M_Camera; // the camera to copy, and the one to change, which is by default that of this object
    bool autoDoLateUpdate = true;
    bool clonePosition = true, cloneRotation = true, cloneFieldOfView = true, cloneClippingPlanes = true;
    bool cloneProjection = false; // whether the size of an orthographic picture is copied
    bool cloneCullingMask = false; // whether the visible layers are copied, which happens at once
    /// If `fadeInTime` is above 0, the settings are mixed: those of the copied camera count with the share currentFadeInTime / fadeInTime.
    /// Each update adds `fadeDeltaTime` to currentFadeInTime, so a negative value reduces this share.
    float fadeInTime = 0, currentFadeInTime = 0, fadeDeltaTime = -1;

private:
    struct Look {
        glm::vec3 position, ahead;
        float angle, orthographicSize, nearest, farthest;
    };
    static Look Of(const stage::Eye& eye);
    void OnCreate() override;
    void OnEnable() override { OnAfterFrame(); }
    void OnAfterFrame() override;

    std::optional<Look> last_; // the settings after the last update
};

/// Keeps its object on a layer of its own, even when the effect around it is moved to another layer.
class CustomLayerSet : public Component {
public:
    uint32_t customLayer = 0; // has a bit for each layer; the highest one counts
    int32_t Layer() const { return std::max(0, int32_t(std::bit_width(customLayer)) - 1); }

private:
    void OnEnable() override { object->layer = uint8_t(Layer()); }
    void OnStart() override { OnEnable(); }
};

/// Adds the ground of its scene to the area where figures can walk, and removes it with the scene.
class NavigationController : public Component {
public:
    bool replaceSceneNavMeshData = false; // whether the scene adds `sceneNavMeshData`
    Ptr<const walk::Ground> sceneNavMeshData; // if null, it is computed from all fixed objects when the scene begins
    std::vector<Ptr<const walk::Ground>> navMesheDatas;

private:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override { added_.clear(); }

    std::vector<Hold> added_;
    bool isStarted_ = false;
};

/// Shows shadows only while at least one of the figures that cast them is visible.
class ProjectorShadowLOD : public Component {
public:
    Ref<Component> projector, shadowProjector;
    std::vector<Ref<stage::Body>> linkRenders; // the figures; if empty, all in this object and its children

private:
    void OnStart() override;
    void OnAfterFrame() override;
};

/// Initializes the tasks of a behaviour tree that is still disabled, so that it can begin without a delay later.
class AutoBehaviorTreeInit : public Component {
public:
    Ref<task::BehaviourTree> behaviorTree;

private:
    void OnCreate() override;
};

/// One sound of an animation.
struct SoundEffect {
    float castingTime = 0, endTime = 0; // seconds since the animation began; if the animation is left before `endTime`, the sound fades out
    bool isSound3D = false, useDynamicKey = false;
    std::vector<std::string> soundNames; // one of them is played
    bool casted = false;
};

}
