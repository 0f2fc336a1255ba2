#pragma once

#include "platform/hold.h"
#include "platform/gameobject.h"

namespace M::Battle::Cameras {
struct OverrideCameraSettingProperty;
}

namespace Quorl2::Walk {

class NPCCtrl;

/// Shows only the speaker during a talk, with the camera in front of the face. The destructor restores the town. An NPC may have a camera
/// setting of its own (NPCCtrl::useThisCamSetting), and so may the player's character, on its child "talkCameraSetting".
class SpeakerView {
public:
    /// Hides all other characters of the town.
    explicit SpeakerView(Component& owner);
    /// Ends the close-up: shows the hidden characters again, and puts the player and the camera back.
    ~SpeakerView();

    /// Shows the NPC as the speaker, without the name above the head.
    void LookAtNpc(const Ref<NPCCtrl>& npc);
    /// Shows the player's character as the speaker. It looks at the NPC, if that one is in this town.
    void LookAtRole(const Ref<NPCCtrl>& npc);

private:
    void Hide(const Ref<GameObject>& object);
    void HideOthers(const Ref<GameObject>& speaker);
    void Aim(const Ref<Transform>& speaker);

    World& world_;
    std::vector<Ref<GameObject>> hidden_; // the objects that this view has hidden
    Ptr<M::Battle::Cameras::OverrideCameraSettingProperty> usual_, camera_; // the camera setting for most speakers, and the one in use
    Ref<NPCCtrl> nameless_; // the present speaker, whose name is hidden
    glm::vec3 place_ { 0 }; // where the player's character stood before the talk
    glm::quat rotation_ { 1, 0, 0, 0 };
    glm::vec3 angles_ { 0 }; // the camera's angles before the talk
    bool isAimed_ = false;
};

}
