#pragma once

#include "platform/switches.h"
#include "platform/text/records.h"

/// A button of the game, such as "roll", and the keys that press it. Keys are named by their position on an American keyboard: "W",
/// "Space", "LeftArrow", "LeftShift". Content texts define buttons:
///
///     key roll key=Space alternative=K
struct NamedKey {
    std::string name, key, alternative;
};

/// An axis of the game, and the two buttons that move it. Content texts define axes:
///
///     axis Horizontal negative=left positive=right
struct NamedAxis {
    std::string name, negative, positive;
};

extern text::Records<NamedKey> namedKeys;
extern text::Records<NamedAxis> namedAxes;

/// Translates keys of a keyboard into named buttons and axes, so that game code asks for "roll" and not for a key. Buttons and axes that
/// weren't set here are defined by content texts.
class KeyMap {
public:
    /// Assigns keys to an action. Other actions lose them, unless duplicates are allowed.
    void SetKey(NamedKey key);
    void SetAxis(NamedAxis axis);
    bool IsKeyDefined(std::string_view name) const { return FindKey(name); }
    bool IsAxisDefined(std::string_view name) const { return FindAxis(name); }

    /// Returns whether a key of that button is pressed. Returns false for unknown buttons.
    bool GetButton(std::string_view name) const;
    /// Returns the direction in which the pressed keys push an axis: -1, 0 or 1.
    float GetAxisRaw(std::string_view name) const;
    /// Returns a value that moves smoothly from one of these values to the next.
    float GetAxis(std::string_view name) const;

    // How fast GetAxis follows, per second: `sensitivity` while a key is pressed, `gravity` on the way back to 0.
    float sensitivity = 3, gravity = 3;
    float deadZone = 0.001f;
    /// Whether several buttons may have the same key. If not, SetKey removes the key from the other buttons that were set here.
    bool allowDuplicates = true;

    // Called by the window for events of the keyboard.
    void Press(std::string_view key, bool isDown) { held_.Set(key, isDown); }
    /// Releases all keys at once.
    void LetGo() { held_.Clear(); }
    /// Must be called at the end of each frame, when all code has read the buttons. Then a key that was pressed and released within one
    /// frame appears as released (see Switches).
    void Looked() { held_.Looked(); }
    /// Moves each axis gradually to where the held keys push it.
    void Advance(float seconds);

private:
    const NamedKey* FindKey(std::string_view name) const;
    const NamedAxis* FindAxis(std::string_view name) const;

    std::map<std::string, NamedKey, std::less<>> keys_;
    std::map<std::string, NamedAxis, std::less<>> axes_;
    std::map<std::string, float, std::less<>> places_; // current values of the axes that aren't 0
    Switches held_;
};

/// The key map for this machine's keyboard. The window passes the keys to it, except while the player types into a field.
extern KeyMap keyboard;
