#pragma once

#include "battle/modes/room/netingamemanager.h"
#include "battle/states/loading.h"

namespace M::Battle {

/// The state that loads a battle between players: the scene and the heroes of all players. At the end it waits until everybody has finished
/// loading.
class State_InGame_NetPVPInitialize : public LoadingState {
public:
    void OnEnter() override;

protected:
    Ref<NetInGameManager> Owner() const { return dynamic_cast<NetInGameManager*>(LoadingState::Owner().Get()); }

    Routine LoadAsset() override;
    virtual Packs RoomPacks() const;
    virtual Routine MakeStage() { co_return; }
    /// Starts the fight, unless a countdown does that later. Called when all players are ready and the manager has started.
    virtual Routine Begin();
    /// Whether this state unlocks movement at its end. False if a countdown does that later.
    virtual bool StartsFight() const { return true; }

private:
    void MakeServerView();
    Routine MakeHeroes(Ptr<bool> failed);
    void ShareRecords();
};

/// Loads a duel of several rounds.
class State_InGame_NetPVPInitialize_3P : public State_InGame_NetPVPInitialize {
private:
    bool StartsFight() const override { return false; }
};

/// Loads a battle against a boss, with a chapter that contains spawners.
class State_InGame_NetPVEInitialize : public State_InGame_NetPVPInitialize {
private:
    Packs RoomPacks() const override;
    Routine MakeStage() override;
    Routine Begin() override;

    static constexpr int32_t FirstView = 900, MostViews = 94; // view ids of the chapter's objects
};

}
