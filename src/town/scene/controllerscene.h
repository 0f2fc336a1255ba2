#pragma once

#include "platform/gameobject.h"

struct Message;

/// The root component of a town's scene: `<ControllerScene curScene="scene_1" audioClip="TownDay"/>`.
class ControllerScene : public Component {
public:
    /// Returns the loaded town, or null.
    static Ref<ControllerScene> instance();
    /// Returns the town's number, such as 2 for "scene_2".
    static int32_t Number();
    /// Returns whether the last loaded scene was a town. False in the scene of the chest hunt, which has none of the story's NPCs.
    static bool IsTown() { return curSceneType.starts_with("scene_") && curSceneType.size() == 7; }

    /// Hides the town while a screen fills the display, or shows it again. With `isSetRolePos`, the character's position is saved on the
    /// server; when the town appears again, a character at the entrance to the stages is moved out of it.
    void setShowHideScene(bool isShow, bool isSetRolePos);
    /// Sends the position of the player's character to the server.
    void SaveRolePos() const;

    std::string curScene = "scene_1";
    std::vector<std::string> audioClip; // the names of the town's pieces of music, which are played one after the other in an endless loop

    static inline std::string curSceneType = "scene_1"; // the scene that was loaded last; unchanged during a battle

private:
    void OnCreate() override;
    void OnDestroy() override;
    void OnLeaving();
    void PlayBG(const Message& message);
    void PlaySceneSound() const;
    void OnBackground(bool isShown) { setShowHideScene(isShown, false); }

    bool lastIsSetRolePos_ = false; // `isSetRolePos` of the call that hid the town
};
