#pragma once

#include "platform/ui/ui.h"

/// The root of everything flat: the main canvas with the main screen and its layers, and the front canvas above it
/// with dialogs and tips. There is one while the client runs; a battle server has none.
class UIController : public Component {
public:
    /// Makes it, with the interface it stands on.
    static Ref<Ui> Make(World& world, float width = 1280);
    static Ref<UIController> instance();
    /// None without an interface.
    static Ref<GameObject> Canvas();
    static Ref<GameObject> CanvasFront();
    /// Takes away all screens, as the loading of another scene does. Kept ones stay.
    void Clear();
    /// Gives the keys to a shown element.
    static void Focus(std::string_view id);

    /// Shows or hides all screens, for moments that belong to the world alone.
    void SetUICameraActive(bool show);
    /// Whether a touch there would meet the interface and not the world. Elements with the tag don't count on the main
    /// canvas.
    bool CheckGuiRaycastObjects(glm::vec2 at, std::string_view excludeTag = "") const;
    /// Whether that element is there, covered or not. One that is hidden counts as there.
    static bool CheckGuiRaycastByObject(const GameObject& element, glm::vec2 at);

    Ref<Box> canvasMain, canvasFront;

private:
    void OnCreate() override;
    void WatchScene();
    void ShowBehind(bool isShown);
    void OnBackKey();
    void OnHotkey(Key key);
    Ref<Component> TopWindow() const;
    Ref<GameObject> TopScreen() const;
};

/// A window that is no view, such as a list over a screen. The back key closes it before the view below.
class ClosesOnBack : public Component {
public:
    virtual void OnBackKey() = 0;
};

namespace M::Common {

struct EventSystemManager {
    /// No press and no typing from before goes on: the next touch begins anew. Scenes that are replaced do it by themselves.
    static void Clear();
};

}

/// Goes with the scene, and takes the scene's screens along.
class ScreensOfScene : public Component {
private:
    void OnDestroy() override;
};
