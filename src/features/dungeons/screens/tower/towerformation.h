#pragma once

#include "features/dungeons/model/towerlineup.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class FormationTowerCell;
class HeroModel;
class RideModel;
class SlideHPTip;
class TabController;
struct User_copyActTower;

namespace TowerUI {

/// A hero in the list, with the remaining life.
class TowerCellPet : public Cell {
public:
    void Show(const Any& given) override;

private:
    void onClickCell();

    Ref<CommonCell> cell;
    Ref<Label> txt_name, txt_power;
    Ref<Widget> isOutImg;
    Ref<FormationTowerCell> towerCell;
    Ptr<TowerPetVO> voT;
};

/// A mount in the list. An exhausted mount can't be used again until the player pays for it.
class TowerCellRide : public Cell {
public:
    void Show(const Any& given) override;

private:
    void onClickOut();
    void onClickAgain();

    Ref<CommonCell> cell;
    Ref<Label> txt_name, txt_lv, txt_info, txt_pro;
    Ref<Widget> isOutImg;
    Ref<Button> btn_out, btn_again;
    Ptr<TowerRideVO> voT;
};

/// A place of the line-up, with the hero in it.
class TowerStand : public Box {
public:
    /// Shows the hero at this place, or an empty place if `entry` is null.
    void SetData(const Ptr<TowerPetVO>& entry);
    void ShowOpenLevel(const std::string& text);

    int32_t index = 1;
    Signal<int32_t> picked;

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override { picked(index); }

    Ref<HeroModel> heroModel;
    Ref<Widget> petAdd;
    Ref<SlideHPTip> slide;
    Ref<Label> txtName, txtOpenLv;
};

/// The screen on which the player chooses up to five heroes and a mount for the tower.
class TowerFormation : public UIViewController<> {
public:
    Any LeftWith() const override { return vo; }

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void loadHero();
    void loadRide();
    void updataUI();
    void ChangePet();
    void ChangeRide();
    void ShowHeroes(bool isHeroes);
    void ShowList();
    bool IsPaused() const;
    void OnClickCareer(int32_t career);
    void onClickHeroModel(int32_t stand);
    void onClickRide();
    void onClickFight();

    Ref<TowerVoManage> voManage;
    std::vector<Ref<TowerStand>> standS;
    Ref<RideModel> rideModel;
    Ref<Widget> addRideImg, careers, noRideTip;
    Ref<List> viewPet, viewRide;
    Ref<Label> txt_powerNeed, txt_power, txt_TowerLayer;
    Ptr<User_copyActTower> vo;
    int32_t selectIndex = 0; // the career by which the list is filtered, or 0
    int32_t currTime = 0; // server time of the last press on "Fight"
};

}
