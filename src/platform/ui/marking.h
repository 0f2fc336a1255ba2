#pragma once

#include "platform/ref.h"

#include <string>

class Input;

/// The text that is marked to be copied, cut or replaced, in the field which has the keys. There is one for all fields, and whatever moves
/// the cursor ends it.
namespace marking {

/// While it is on, as Shift is held, keys that move the cursor mark what it passes.
void Extend(bool isOn);
void MarkAll(const Ref<Input>& field);
/// Nobody copies from a secret field.
std::string Marked();
void Cut();

}
