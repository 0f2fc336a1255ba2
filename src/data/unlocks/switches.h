#pragma once

#include <functional>
#include <string>

/// Switches off what players unlock (rows of base_openfunc) if its screen doesn't exist, because this build has no such feature. Nothing
/// announces it then, and its buttons are hidden, as if the server had done that. Replaces the result of the last call.
void SwitchOffWithoutScreen(const std::function<bool(const std::string& view)>& exists);
