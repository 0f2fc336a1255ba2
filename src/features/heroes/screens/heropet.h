#pragma once

#include "data/base/fwdrows.h"
#include "data/heroes/heropetdata.h"
#include "data/heroes/port.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroCardList;
class HeroPetCard;
struct User_pet;

/// The list of all heroes, summoned or not. The total power of the summoned ones raises the player's fight level.
class HeroPetController : public UIViewController<> {
public:
    /// Called when the player has chosen a filter or an order in the top bar. A type or quality of -1 means all.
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

    // Sending a hero out as a mercenary
    void AskForSoldier(const Ptr<User_pet>& hero);
    void setSoldier();
    void OnClickUI();

    // The fight level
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
    Ptr<User_pet> soldier_; // the hero that the player is about to send out as a mercenary
    Ptr<Base_power_award> basePowerAward, basePowerAwardNext; // the rows of the current fight level and of the next one
    /// The heroes' total power, the fight level before it was raised, and how many levels the bar still has to show.
    int32_t curAllFight = 0, curFightlv = 0, playNum = 0;
    int32_t heroType = -1, heroQuality = -1;
    bool isLvUp = false, isDespairFormat = false;
};
