#pragma once

#include "battle/modes/room/netingamemanager.h"
#include "battle/states/loading.h"

namespace M::Battle {

/// Loads a battle between players: the scene, everybody's heroes, and then it waits until all have come so far.
class State_InGame_NetPVPInitialize : public LoadingState {
public:
    void OnEnter() override;

protected:
    Ref<NetInGameManager> Owner() const { return dynamic_cast<NetInGameManager*>(LoadingState::Owner().Get()); }

    Routine LoadAsset() override;
    virtual Packs RoomPacks() const;
    virtual Routine MakeStage() { co_return; }
    /// Called when the players are ready and the manager has begun.
    virtual Routine Begin();
    /// Whether this state lets the fight begin, unless a countdown does.
    virtual bool StartsFight() const { return true; }

private:
    void MakeServerView();
    Routine MakeHeroes(Ptr<bool> failed);
    void TellAboutPlayers();
};

/// A duel in rounds.
class State_InGame_NetPVPInitialize_3P : public State_InGame_NetPVPInitialize {
private:
    bool StartsFight() const override { return false; }
};

/// Together against a boss, in a chapter with spawners.
class State_InGame_NetPVEInitialize : public State_InGame_NetPVPInitialize {
private:
    Packs RoomPacks() const override;
    Routine MakeStage() override;
    Routine Begin() override;

    static constexpr int32_t FirstView = 900, MostViews = 94; // of the chapter's things
};

}
