#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
class TowerProgress;
struct Base_copyActivityTower;
struct User;

/// A floor of the tower, with its awards and whether the player has won it.
class TowerCell : public UIDataController<Base_copyActivityTower> {
public:
    /// Shows the content of the box that the player gets on a floor with a boss.
    void OnClickBtnAward();

private:
    void UpdateUI() override;

    Ref<Label> txt_layer, txt_rfight;
    Ref<Image> img_bg, spr_box;
    Ref<Widget> obj_award, obj_nextSelect, obj_nonpass, obj_pass, obj_cur;
    Ref<CellItemList> cellItemList;
};

/// A place in the tower's line-up, with the remaining life of the hero.
class TowerPetHPCell : public Column {
public:
    /// `pid` is the hero's id as text; "0" means an empty place.
    void SetData(const std::string& pid);

private:
    Ref<Widget> obj_none, obj_have;
    Ref<Bar> slider;
    Ref<CommonCell> cell;
};

/// The tower. The player wins one floor after the other, and the heroes' lost life isn't restored between the fights. The screen has
/// buttons for the next fight, healing, sweeping and the ranking.
class TowerController : public UIViewController<> {
public:
    /// Starts the fight for the next floor. If the line-up is empty, the player must choose heroes first.
    void OnClickFight();
    void OnClickOpenFormation();
    void OnClickOneKeySweep();
    void OnClickOpenRank();
    /// Opens the rules of the tower.
    void OnClickQuestion();
    void OnClickUnlocks();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeShow() override;
    void OnRecordsChanged() override { UpdateTextFight(); }
    void OnBeforeHide() override { _isClosing = true; }
    void Ask(const char* request);
    void DataReturn(const json::object& reply);
    void UpdateUI();
    void SetLayer();
    void UpdateTextTime();
    void UpdateTextFight();
    void UpdateFormation();
    void UpdateSweep();
    void UpdateTime();
    void OnFormationChange(Ptr<User>, json::value changed);
    void ToApiSweep();

    enum class Sweep : int8_t { Nothing, UsedUp, Ready };

    Ref<Label> txt_time, txt_fight, txt_ranking, txt_layer, txt_sweep;
    Ref<List> layers;
    std::vector<Ref<TowerPetHPCell>> formationConts;
    Ref<TowerProgress> progress;
    Ref<Button> btn_sweep, btn_fight;
    Sweep sweepStatus = Sweep::Nothing;
    bool _isToJava = false, _isClosing = false; // _isToJava: whether a request has no reply yet
    int32_t _toJavaTime = -1; // server time of the last request by UpdateTime()
};
