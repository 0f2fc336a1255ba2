#pragma once

#include "platform/component.h"

#include <string>

struct User_item;

/// Functions that use the player's items from a tip.
namespace itemuse {

/// Returns whether the item can be used directly in the tip, such as a box that is opened.
bool CanUse(const User_item& item);
/// Returns the screen where an item is used, perhaps with the number of a page ("ChouCard,4"), or "exp" for the heroes. It is empty if the
/// item can be used directly in the tip.
std::string PlaceOf(const User_item& item);
/// Opens a place that PlaceOf has returned.
void GoTo(const std::string& place);
/// Returns whether the player has enough fragments to compose the item. If not, shows the text with the number `tooFewText`.
bool HasEnough(const User_item& item, int32_t tooFewText);
/// Sends the request to use one item of this kind or all of them, and closes the tip. The result is shown even if the tip was closed before
/// the reply.
void Use(const User_item& item, bool all, Component& tip);
/// Has the server compose a thing of fragments, and closes the tip. The result is shown even if the tip was closed before the reply.
void Compose(const std::string& request, const std::string& key, int32_t id, Component& tip);

}
