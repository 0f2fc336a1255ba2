#pragma once

#include "platform/hold.h"
#include "platform/gameobject.h"

namespace M::Battle::Cameras {
struct OverrideCameraSettingProperty;
}

namespace Quorl2::Walk {

class NPCCtrl;

/// Shows only the speaker during a talk, with the camera before their face. The destructor puts the town back as it was.
/// Somebody may have a camera of their own (NPCCtrl::useThisCamSetting), and so may the player's figure, on its child "talkCameraSetting".
class SpeakerView {
public:
    /// Hides the other figures of the town.
    explicit SpeakerView(Component& owner);
    ~SpeakerView();

    void LookAtNpc(const Ref<NPCCtrl>& npc);
    /// The player's figure speaks, and looks at the one it speaks to, if that one is there.
    void LookAtRole(const Ref<NPCCtrl>& npc);

private:
    void Hide(const Ref<GameObject>& object);
    void HideOthers(const Ref<GameObject>& speaker);
    void Aim(const Ref<Transform>& speaker);

    World& world_;
    std::vector<Ref<GameObject>> hidden_; // by this
    Ptr<M::Battle::Cameras::OverrideCameraSettingProperty> usual_, camera_; // for all speakers, and the one that shows
    Ref<NPCCtrl> nameless_; // the speaker, whose name is hidden
    glm::vec3 place_ { 0 }; // of the player's figure, before
    glm::quat rotation_ { 1, 0, 0, 0 };
    glm::vec3 angles_ { 0 }; // of the camera, before
    bool isAimed_ = false;
};

}
