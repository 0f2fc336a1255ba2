#pragma once

#include "platform/ui/ui.h"

/// The root of the 2D interface: the main canvas with the main screen and its layers, and the front canvas with dialogs and
/// tips. The client has one; battle servers have none.
class UIController : public Component {
public:
    /// Creates it together with the Ui that it belongs to.
    static Ref<Ui> Make(World& world, float width = 1280);
    static Ref<UIController> instance();
    /// The canvases, or null without an interface.
    static Ref<GameObject> Canvas();
    static Ref<GameObject> CanvasFront();
    /// Destroys all screens, as when another scene is loaded. Cached ones stay.
    void Clear();
    /// Gives the keyboard focus to a visible element.
    static void Focus(std::string_view id);

    /// Shows or hides all screens, for moments when only the 3D world should be visible.
    void SetUICameraActive(bool show);
    /// Returns whether a touch at this point hits the interface and not the 3D world. Elements of the main canvas with the given
    /// tag are ignored.
    bool CheckGuiRaycastObjects(glm::vec2 at, std::string_view excludeTag = "") const;
    /// Returns whether this element covers a point, even if others lie over it. An inactive element counts as covering every
    /// point.
    static bool CheckGuiRaycastByObject(const GameObject& element, glm::vec2 at);

    /// Returns the topmost screen or window, for which keys are meant.
    Ref<GameObject> TopScreen() const;

    Ref<Box> canvasMain, canvasFront;

private:
    void OnCreate() override;
    void WatchScene();
    void ShowBehind(bool isShown);
    void OnBackKey();
    void OnHotkey(Key key);
    Ref<Component> TopWindow() const;
};

/// A window that is not a view, such as a list above a screen. The back key closes it before the view below.
class ClosesOnBack : public Component {
public:
    virtual void OnBackKey() = 0;
};

namespace M::Common {

struct EventSystemManager {
    /// Cancels all presses and typing, so that the next touch starts afresh. This happens automatically when a scene is
    /// replaced.
    static void Clear();
};

}

/// Belongs to a scene and destroys the scene's screens with it.
class ScreensOfScene : public Component {
private:
    void OnDestroy() override;
};
