#pragma once

#include <cstdint>
#include <functional>
#include <string>

/// Other players' calls to come along, which are questions over the screen. Somebody may send them for a whole night, and the player isn't
/// to answer each one: a call that comes while another one isn't answered waits at its port, which keeps only the latest.
namespace Invitations {

/// Whether the player can be asked now. Each "no" makes the next question of a stranger wait twice as long, until the player comes along or
/// has had ten minutes of peace.
bool MayAsk(int32_t caller);
/// Whether the call that waits makes room for a later one. A stranger's call never takes the place of a friend's.
bool MayReplace(int32_t waiting, int32_t caller);
/// Asks, with the sound of a call.
void Ask(const std::string& question, std::function<void()> follow, std::function<void()> declined);

}
