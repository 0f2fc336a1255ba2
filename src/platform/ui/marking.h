#pragma once

#include "platform/ref.h"

#include <string>

class Input;

/// The selected text in the input field that has the keyboard focus. There is one selection for all fields, and moving the caret ends it.
namespace marking {

/// While this is on, as while Shift is held, keys that move the caret select the text that it passes.
void Extend(bool isOn);
void MarkAll(const Ref<Input>& field);
/// Returns the selected text, or an empty text if the field is secret, so that passwords can't be copied.
std::string Marked();
void Cut();

}
