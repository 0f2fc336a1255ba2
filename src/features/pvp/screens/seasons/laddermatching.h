#pragma once

#include "features/pvp/screens/seasons/matchingflow.h"
#include "platform/ui/widgets.h"

/// The search for a match of the high ladder. Each player has a team of three heroes, who fight one after the other.
class LadderMatching : public MatchingFlow {
private:
    const M::Battle::RoomBattleKind& Kind() const override { return M::Battle::RoomBattleKind::Of(M::Battle::NetBattleType::PVP1_3P); }
    bool IsAlwaysOffline() const override;
    void TakeTeam() override;
    room::Keys RoomKeys() const override;
    room::Keys TeamKeys(const PetPort::Heroes& heroes) const override;
    Routine TakeOwnHeroes(Ptr<Fetched> result) override;
    room::Keys OfflineKeys() const override;
    std::string RobotRequest(json::object& parameters) const override;
    void ShowSearch(bool isSearching) override { effLoading->Shown(isSearching); }

    Ref<Widget> effLoading, matchingUI;
};
