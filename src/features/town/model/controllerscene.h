#pragma once

#include "platform/gameobject.h"

struct Message;

/// A town as a whole: `<ControllerScene curScene="scene_1" audioClip="TownDay"/>` on its scene.
class ControllerScene : public Component {
public:
    /// The present town, or null.
    static Ref<ControllerScene> instance();
    /// Its number: 2 for "scene_2".
    static int32_t Number();
    /// False in the gulf where chests are hunted. Nobody of the story is there.
    static bool IsTown() { return curSceneType.starts_with("scene_") && curSceneType.size() == 7; }

    /// Hides the town and its figures while a screen fills the display, or shows them again. With `isSetRolePos` the place where
    /// the player's figure stood is remembered for the way back.
    void setShowHideScene(bool isShow, bool isSetRolePos);
    /// Tells the server where the figure stands.
    void SaveRolePos() const;

    std::string curScene = "scene_1";
    std::vector<std::string> audioClip; // its pieces of music, which follow each other for ever

    static inline std::string curSceneType = "scene_1"; // the last town, also during a battle

private:
    void OnCreate() override;
    void OnDestroy() override;
    void PlayBG(const Message& message);
    void PlaySceneSound() const;
    void OnBackground(bool isShown) { setShowHideScene(isShown, false); }

    bool lastIsSetRolePos_ = false; // when the town shows again, the figure has to leave the entrance to the stages
};
