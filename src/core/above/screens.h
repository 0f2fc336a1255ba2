#pragma once

#include "core/above/provided.h"
#include "platform/any.h"
#include "platform/gameobject.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace above {

/// Opens and closes screens by their names. MainController, in ui/framework/main, does that; who may include it calls it directly, as it
/// can do more.
class Screens {
public:
    virtual ~Screens() = default;

    /// Whether there is a main screen: not before the player's arrival in town, and not in battles.
    virtual bool HasMain() { return false; }
    /// Whether the player sees the town, with nothing in front of the main screen and nothing about to open.
    virtual bool IsTownOnTop() { return false; }

    /// Opens a screen; `data` is the argument for its controller. Returns false if it is refused: because it is locked, or because another
    /// one was requested less than a tenth of a second ago.
    virtual bool Open(const std::string& /*view*/, Any /*data*/ = {}) { return false; }
    /// Does the same without that delay, for screens that open by themselves.
    virtual bool OpenAtOnce(const std::string& /*view*/, Any /*data*/ = {}) { return false; }
    /// Adds a screen to the queue of those that open by themselves after the player's arrival in town, one after the other.
    virtual void OpenWhenFree(const std::string& /*view*/) { }

    /// Whether a screen exists. It may still be hidden, or be about to close.
    virtual bool IsOpen(std::string_view /*view*/) { return false; }
    virtual bool IsVisible(std::string_view /*view*/) { return false; }
    /// Calls `then` once, when the screen has closed next.
    virtual void WhenClosed(std::string_view /*view*/, std::function<void()> /*then*/) { }
    virtual void Close(const std::string& /*view*/) { }
    /// Closes a screen with its animation, and without telling the guides.
    virtual void FadeAway(const std::string& /*view*/) { }
    /// Closes those of these screens that are open, and makes sure that "back" doesn't open them again.
    virtual void Dismiss(const std::vector<std::string_view>& /*views*/) { }

    /// Returns the parent of what is in front of all screens, or null without a user interface.
    virtual Ref<GameObject> Front() { return nullptr; }
    /// Covers the whole picture gradually with black, or uncovers it if `isOut` is false. Meanwhile touches are blocked.
    virtual Routine Fade(bool /*isOut*/, float /*seconds*/) { return Done(); }

private:
    static Routine Done() { co_return; } // as only an Object may have members that are routines
};

inline constinit Provided<Screens> screens;

}
