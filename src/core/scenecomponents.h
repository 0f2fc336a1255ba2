#pragma once

#include "platform/gameobject.h"

namespace stage { class Eye; }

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
    bool clonePosition = true, cloneRotation = true, cloneFieldOfView = true;
    /// The fade has come so far, and goes on by so much at each update: backwards to let go of the other camera.
    float fadeInTime = 0, currentFadeInTime = 0, fadeDeltaTime = -1;

private:
    struct Look {
        glm::vec3 position, target;
        float angle;
    };
    static Look Of(const stage::Eye& eye);
    void OnCreate() override;
    void OnAfterFrame() override;

    std::optional<Look> last_; // what it followed until now
};

/// One sound of an animation.
struct SoundEffect {
    float castingTime = 0, endTime = 0; // seconds since the animation began; it fades out when left before the second
    bool isSound3D = false, useDynamicKey = false;
    std::vector<std::string> soundNames; // one of them
    bool casted = false;
};

}
