#pragma once

/// Goes into the battle against today's boss: the player's own, or, for another uid, that of a player who is helped. Nothing
/// happens before the boss is known.
void StartWorldBoss(int fid);
