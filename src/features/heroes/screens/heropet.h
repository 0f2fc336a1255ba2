#pragma once

#include "data/tables/fwd.h"
#include "features/heroes/model/heropetdata.h"
#include "features/heroes/model/petport.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroCardList;
class HeroPetCard;
struct User_pet;

/// All heroes: those who are with the player, and those still to come. Their power together raises the player's fight level.
class HeroPetController : public UIViewController<> {
public:
    /// A new order or choice, from the top bar. -1 means all.
    void OnClickSortType(int32_t heroType, int32_t quality, bool isLvUp);

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void UpdateUI();
    void OnHeroesChanged();
    std::vector<Ptr<HeroPetCardSort>> Chosen() const;

    void OnClickCard(const Ref<HeroPetCard>& card);
    void OnClickOpen(const std::string& view);
    void ShowHero(const HeroPetData& asked);

    // Sending a hero out as a mercenary.
    void AskForSoldier(const Ptr<User_pet>& hero);
    void setSoldier();
    void OnClickUI();

    // The fight level.
    void UpdateFight();
    void UpdateFightView();
    void OnClickUpdateFight();
    void Rise();
    void PointerDownTip();
    void PointerUpTip() { fightTipObj->Shown(false); }

    Ref<HeroCardList> cards;
    Ref<Bar> sliderFight;
    Ref<Label> fightLv, fightLvProgress, fightTipTop, fightTipPro;
    Ref<Widget> fightTipObj, animatorImage;
    Ref<Button> updateFightPower;
    Ptr<User_pet> soldier_; // whom the player is asked about
    Ptr<Base_power_award> basePowerAward, basePowerAwardNext; // of this fight level and the next
    int32_t curAllFight = 0, curFightlv = 0, playNum = 0;
    int32_t heroType = -1, heroQuality = -1;
    bool isLvUp = false, isDespairFormat = false;
};
