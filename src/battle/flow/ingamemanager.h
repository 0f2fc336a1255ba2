#pragma once

namespace M::Battle {

/// Runs a battle: its fighters, clock and states. It stands in a pack of its own.
class InGameManager {
public:
    /// Loads the manager for the battle that GameInfo tells of, behind the loading screen, which is the manager's from
    /// then on. If there is none, the battle is given up.
    static void LoadBattleScene();
};

}
