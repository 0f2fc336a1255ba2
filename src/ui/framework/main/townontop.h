#pragma once

#include "game/popups.h"

#include <cstdint>

/// Returns whether the offer for the first purchase may open by itself. It does so once after each login, for players who have never paid.
bool IsOfferDue();

/// Returns whether a window or notice covers the town. Then the player's figure stands still, and nobody starts a conversation.
bool IsTownCovered(World& world);

/// What may be in front of the main screen. Notices are views that let touches through, such as the lines about awards.
enum class InFront : uint8_t { Nothing, Notices };

/// Returns whether the player sees the town, with no screen in front of the main screen and none about to open. Screens that open by
/// themselves wait for this.
bool IsTownOnTop(World& world, InFront allowed = InFront::Nothing);
