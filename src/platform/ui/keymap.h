#pragma once

#include "platform/switches.h"
#include "platform/text/records.h"

/// A button of that name, and the keys that press it. Keys are called what an American keyboard says there: "W", "Space",
/// "LeftArrow", "LeftShift".
///
///     key roll key=Space alternative=K
struct NamedKey {
    std::string name, key, alternative;
};

/// An axis of that name, and the two buttons that push it.
///
///     axis Horizontal negative=left positive=right
struct NamedAxis {
    std::string name, negative, positive;
};

extern text::Records<NamedKey> namedKeys;
extern text::Records<NamedAxis> namedAxes;

/// Which buttons and axes the keys of a keyboard move. Who asks for "roll" knows no key. What isn't set here is as the texts say.
class KeyMap {
public:
    void SetKey(NamedKey key);
    void SetAxis(NamedAxis axis);
    bool IsKeyDefined(std::string_view name) const { return FindKey(name); }
    bool IsAxisDefined(std::string_view name) const { return FindAxis(name); }

    /// Returns whether a key of that button is pressed. Returns false for unknown buttons.
    bool GetButton(std::string_view name) const;
    /// -1, 0 or 1.
    float GetAxisRaw(std::string_view name) const;
    /// The same, but moving smoothly from one value to the next.
    float GetAxis(std::string_view name) const;

    // How fast axes follow their keys: lengths a second, there and back.
    float sensitivity = 3, gravity = 3;
    float deadZone = 0.001f;
    /// Whether a key may belong to several buttons. Otherwise a key that gets a new button is removed from its old one.
    bool allowDuplicates = true;

    // From the keyboard
    void Press(std::string_view key, bool isDown) { held_.Set(key, isDown); }
    void LetGo() { held_.Clear(); }
    /// A frame has passed in which everybody could ask: a key that was pressed and let go since the frame before comes up now.
    void Looked() { held_.Looked(); }
    void Advance(float seconds);

private:
    const NamedKey* FindKey(std::string_view name) const;
    const NamedAxis* FindAxis(std::string_view name) const;

    std::map<std::string, NamedKey, std::less<>> keys_;
    std::map<std::string, NamedAxis, std::less<>> axes_;
    std::map<std::string, float, std::less<>> places_; // of the axes that aren't at rest
    Switches held_;
};

/// The keyboard of this machine. The window presses its keys, except while somebody types.
extern KeyMap keyboard;
