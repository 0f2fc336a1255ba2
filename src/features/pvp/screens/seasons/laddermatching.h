#pragma once

#include "features/pvp/screens/seasons/matchingflow.h"
#include "platform/ui/widgets.h"

/// The search for a match of the high ladder. Each player has a team of three heroes, who fight one after the other.
class LadderMatching : public MatchingFlow {
private:
    std::string LobbyName() const override { return "LadderMatching"; }
    bool IsAlwaysOffline() const override;
    void TakeTeam() override;
    room::Keys RoomKeys() const override;
    room::Keys TeamKeys(const PetPort::Heroes& heroes) const override;
    Routine TakeOwnHeroes(Ptr<Fetched> result) override;
    room::Keys OfflineKeys() const override;
    std::string RobotRequest(json::object& parameters) const override;
    int32_t FetchType() const override { return 1; }
    size_t TeamSize() const override { return 3; }
    void ShowSearch(bool isSearching) override { effLoading->Shown(isSearching); }

    Ref<Widget> effLoading, matchingUI;
};
