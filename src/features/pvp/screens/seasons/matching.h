#pragma once

#include "features/pvp/screens/seasons/matchingflow.h"
#include "platform/ui/widgets.h"

class HeroModel;
class ProficiencyCell;

/// The panel that searches for a ranked match between teams of one, two or three players.
class Matching : public MatchingFlow {
public:
    void CallAfterEnterState() { }
    void ChooseType(const std::string& mode) override;
    void LeaveView() { matchingUI->Shown(false); }

private:
    const M::Battle::RoomBattleKind& Kind() const override { return M::Battle::RoomBattleKind::Of(M::Battle::NetBattleType::PVP1); }
    bool IsAlwaysOffline() const override;
    void TakeTeam() override;
    room::Keys RoomKeys() const override;
    room::Keys TeamKeys(const PetPort::Heroes& heroes) const override;
    Routine TakeOwnHeroes(Ptr<Fetched> result) override;
    room::Keys OfflineKeys() const override;
    std::string RobotRequest(json::object& parameters) const override;
    void ShowSearch(bool isSearching) override;
    void ShowWaiting() override;
    void OnHeroFetched(const Ptr<User_pet>& hero, const Ptr<room::Player>& player) override { loadModule(hero, player); }

    void OnFrame() override;
    void UpdateTime();
    void ClearSlots();
    void ShowPlaces();
    void loadModule(const Ptr<User_pet>& hero, const Ptr<room::Player>& player);
    void Stand(bool isLeft, size_t slot, const Ptr<User_pet>& hero, const std::string& caption);

    Ref<Label> txtBtn, txtTime;
    Ref<Widget> effLoading, matchingUI, normalL;
    std::vector<Ref<HeroModel>> moduleL, moduleR; // the models of the heroes in each team's first and second place
    std::vector<Ref<Label>> txtsInfoL, txtsInfoR;
    std::vector<Ref<Widget>> normalR; // placeholders for opponents who haven't been found yet
    Ref<ProficiencyCell> profic;
    bool isWait = false;
    bool isSearching_ = false; // whether the seconds are counted
};
