#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroIconList;
class HeroModel;
struct HeroIconList_VO;
struct User_pet;

/// The player's own profile, where the player can choose the hero who walks about the town.
class PlayerInfo : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnCreate() override;
    void updataText();
    void updataUI();
    void onSelect(const Ptr<HeroIconList_VO>& chosen);
    void onClickChangHero();
    void onClickChangName();
    void OnClickTitles();

    Ref<Label> txtName, txtLv, txtExp, txtGood, txtFightNum, txtWinPer, txtScore, txtCredit, txtNote, imgName;
    Ref<Bar> imgWin, imgScore;
    Ref<HeroIconList> heroList;
    Ref<HeroModel> heroModel;
    Ref<Widget> heroes;
    std::vector<Ptr<HeroIconList_VO>> voList;
    int32_t currtime = 0; // when another hero was last requested, in seconds of the server's clock
};
