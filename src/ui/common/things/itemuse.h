#pragma once

#include "platform/component.h"

#include <string>

struct User_item;

/// What the player's items do when they are used from a tip.
namespace itemuse {

/// Whether an item can be opened right here, as boxes can.
bool CanUse(const User_item& item);
/// Where else an item is used: a screen, also with the number of its page ("ChouCard,4"), or "exp" for the heroes. Empty when
/// it is used on the spot.
std::string PlaceOf(const User_item& item);
void GoTo(const std::string& place);
/// Returns whether there are enough pieces to compose the item. If not, shows the text with that number.
bool HasEnough(const User_item& item, int32_t tooFewText);
/// Asks the server, shows what came of it, also when the tip was closed meanwhile, and closes the tip.
void Use(const User_item& item, bool all, Component& tip);
/// Does the same as Use for whatever is made of pieces.
void Compose(const std::string& request, const std::string& key, int32_t id, Component& tip);

}
