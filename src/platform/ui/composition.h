#pragma once

#include "platform/ui/widgets.h"

/// The text that an input method is composing, such as a Chinese word. It belongs to the field in which it began. When the player leaves
/// that field, the input method has to forget the text; some, as for Korean, still send it.
class Composition {
public:
    /// Takes the unfinished text. It is empty when the input method has finished.
    void Update(const std::string& unfinished, Ref<Input> field)
    {
        unfinished_ = unfinished;
        field_ = field;
        if (!unfinished.empty())
            forgotten_.clear();
    }
    /// Returns whether the input method has to forget its text, because the keyboard now belongs to another field, or to none.
    bool Follow(Ref<Input> field)
    {
        if (unfinished_.empty() || (field && field == field_))
            return false;
        forgotten_ = std::exchange(unfinished_, "");
        return true;
    }
    /// Returns whether a text that arrives was to be forgotten. A long one comes in pieces.
    bool Drops(std::string_view text)
    {
        const bool drops = forgotten_.starts_with(text);
        forgotten_.erase(0, drops ? text.size() : 0);
        return drops;
    }
    /// Called for each key that the input method leaves to the game. What was to be forgotten doesn't come after it.
    void OnKey() { forgotten_.clear(); }
    /// Returns whether the input method may still send a text.
    bool IsAwaited() const { return !unfinished_.empty() || !forgotten_.empty(); }

private:
    Ref<Input> field_;
    std::string unfinished_, forgotten_;
};
