#pragma once

/// Starts the battle against today's boss. `fid` is the player's own id, or that of another player to whom he gives help. Nothing happens
/// if the boss hasn't been received yet.
void StartWorldBoss(int fid);
