#pragma once

#include "data/base/fwdrows.h"
#include "ui/framework/views/uiviewcontroller.h"

class AttributeRows;
class HeroModel;
class StarImageV2;
class TacticsController_MainRole;
struct TacticsInfoClickInfo;
struct User_pet;

/// The page about the main hero's progress: attributes, title, growth steps and tactics. Buttons lead to other screens that make the hero
/// stronger.
class HeroPropertyController_MainRole : public UIDataController<User_pet> {
private:
    void OnCreate() override;
    void OnDisable() override;
    void UpdateUI() override;
    void SetSpecialTitle(const Ptr<Base_title>& bt);
    void SetHeroCareer(int32_t career);
    void SetHeroCard();
    void UpdateRedMessage();
    void OnClickOpenHeroUpgradeFoster();
    void OpenGrowUI();
    void OnClickOpenRole();
    void OnClickOpenTitle();
    void OnRecordsChanged();
    void OnClickOpen(const std::string& view);
    void OnClickTactics(const TacticsInfoClickInfo& info);
    void OnClickLockButtonFunc(int32_t pid, int32_t index, int32_t bstid);

    Ref<Label> txtlv, titleName, txtCard, txtGold, txtRank;
    Ref<Bar> expProg, slider_card;
    Ref<Image> imgGold, imgTitle, img_Career;
    Ref<Button> buttonRise;
    Ref<AttributeRows> heroPropertyInfoController;
    Ref<TacticsController_MainRole> tacticsController;
    Ref<StarImageV2> star;
    Ref<class Sparks> objStarUp;
};

/// The window with the result of a growth step: the attributes that each level gives now, their sum, and the skill that the step has
/// unlocked, if any.
class HeroUpFosterSucceed : public UIViewController<User_pet> {
private:
    void UpdateUI() override;
    void ShowSkill();

    Ref<HeroModel> model;
    Ref<StarImageV2> star;
    Ref<Widget> skillObj;
    Ref<Image> icon;
    Ref<Label> txtName, txtInfo;
    std::vector<Ref<Label>> txt_Property;
};
