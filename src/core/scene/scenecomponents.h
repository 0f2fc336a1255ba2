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

/// The scenes and templates that a stage needs.
class AssetLink : public Component {
public:
    std::vector<std::string> sceneAssetLink, assetLink;
    /// Where it begins, or nothing.
    std::string StartScene() const { return sceneAssetLink.empty() ? "" : sceneAssetLink.front(); }
};

/// Marks a named part of a character, so that code finds it: TransformExtensions::SearchComponent<FindScenodeMark>(...).
class FindScenodeMark : public Component { };

/// Shows or hides its object once it was made. What waits hidden below an object tagged "DialogueParent" appears when
/// the battle starts.
class InstantiateSetActive : public Component {
public:
    bool m_active = false, destroyOnAwake = true;
    bool DoAwake = false; // it has done its work

    static void ShowAll(World& world);

private:
    void OnCreate() override;
};

/// Makes its own camera look as another one does, at once or by and by.
class AutoCameraAttributeClone : public Component {
public:
    static constexpr int Order = 900; // after what moves the cameras, before what is placed by them

    /// With `autoDoLateUpdate` off, the owner calls it.
    void DoLateUpdate();

    Ref<stage::Eye> F_Camera, M_Camera; // followed, and its own: that on its object
    bool autoDoLateUpdate = true;
    bool clonePosition = true, cloneRotation = true, cloneFieldOfView = true, cloneClippingPlanes = true;
    bool cloneProjection = false; // whether near things look larger
    bool cloneCullingMask = false; // the layers that it shows, at once
    /// The length of the fade, how far it has come, and by how much each update changes that. A negative change lets go of the other
    /// camera.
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

    std::optional<Look> last_; // what it followed until now
};

/// Its object keeps a layer of its own when the effect around it is put on another.
class CustomLayerSet : public Component {
public:
    uint32_t customLayer = 0; // a bit for each layer; the highest one counts
    int32_t Layer() const { return std::max(0, int32_t(std::bit_width(customLayer)) - 1); }

private:
    void OnEnable() override { object->layer = uint8_t(Layer()); }
    void OnStart() override { OnEnable(); }
};

/// Brings the ground of its scene, where one can walk, and takes it away again.
class NavigationController : public Component {
public:
    bool replaceSceneNavMeshData = false; // the scene has ground of its own:
    Ptr<const walk::Ground> sceneNavMeshData; // this, or else all that stands fixed when the scene begins
    std::vector<Ptr<const walk::Ground>> navMesheDatas;

private:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override { added_.clear(); }

    std::vector<Hold> added_;
    bool isStarted_ = false;
};

/// Shadows show only as long as one of those who cast them does.
class ProjectorShadowLOD : public Component {
public:
    Ref<Component> projector, shadowProjector;
    std::vector<Ref<stage::Body>> linkRenders; // none: all figures here and below

private:
    void OnStart() override;
    void OnAfterFrame() override;
};

/// Wakes the tasks of a tree that is still off, so that it can begin at once later.
class AutoBehaviorTreeInit : public Component {
public:
    Ref<task::BehaviourTree> behaviorTree;

private:
    void OnCreate() override;
};

/// One sound of an animation.
struct SoundEffect {
    float castingTime = 0, endTime = 0; // seconds since the animation began; it fades out when left before the second
    bool isSound3D = false, useDynamicKey = false;
    std::vector<std::string> soundNames; // one of them
    bool casted = false;
};

}
