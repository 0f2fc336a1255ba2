#pragma once

#include "core/above/provided.h"
#include "platform/data.h"

struct FightStartPve;
struct FightStartTower;
struct User_copy;

namespace above {

/// Starts battles. GameInfo, in battle/flow, does that; who may include it calls it directly, as it can do more.
class Battles {
public:
    virtual ~Battles() = default;

    /// Whether a battle is running or being loaded.
    virtual bool IsRunning() { return false; }
    /// Starts a battle. Does nothing while another one is running.
    virtual void Start(Ptr<FightStartPve> /*start*/) { }
    /// Starts the battle in a stage of the main dungeon. `fight` is the server's number for it, and `awards` can be found during the
    /// battle.
    virtual void StartStage(Ptr<User_copy> /*stage*/, int32_t /*fight*/, std::vector<std::string> /*awards*/) { }
    /// Starts the battle on the next floor of the tower, in the scene of the present one.
    virtual void GoOn(Ptr<FightStartTower> /*floor*/) { }
};

inline constinit Provided<Battles> battles;

}
