#pragma once

#include <cstdint>
#include <functional>
#include <string>

/// Invitations from other players to come along, which appear as questions over the screen. Somebody may send them all night, and the
/// player shouldn't have to answer each one. So an invitation that comes while another one isn't answered yet waits in its port, which
/// keeps only the latest.
namespace Invitations {

/// Returns whether the player can be asked now. Each refusal doubles the time until a stranger may ask again. Accepting an invitation, or
/// ten minutes of peace, resets that time.
bool MayAsk(int32_t caller);
/// Returns whether a later invitation may replace the one that is waiting. A stranger's never replaces a friend's.
bool MayReplace(int32_t waiting, int32_t caller);
/// Shows the question, and plays the sound of an invitation.
void Ask(const std::string& question, std::function<void()> follow, std::function<void()> declined);

}
