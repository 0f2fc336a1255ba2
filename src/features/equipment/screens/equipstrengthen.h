#pragma once

#include "features/equipment/model/strengthening.h"
#include "ui/common/equipment/equipworkpanel.h"

class CommonCell;
class EquipExpProg;
class EquipStar;
class EquipsSelectController;
class ExpProgController;

/// A place for a material in the strengthening panel.
class EquipStrengthenMatCell : public UIDataController<EquipStrengthenMatCellVo> {
public:
    std::function<void(Ptr<EquipStrengthenMatCellVo>)> OnClickClear, OnClickNon, OnClickCell;

private:
    void UpdateUI() override;
    void UpdateUINull() override;
    void OnClickBtnNon();
    void OnClickBtnClear();

    Ref<CommonCell> cell;
    Ref<Widget> btn_clear, obj_numAdd;
    Ref<Label> txt_num;
    std::string shownMid_;
};

/// The panel for strengthening. A piece gains experience when chips and other equipment are used up.
class EquipUpgradeStrengthenController : public EquipWorkPanel {
public:
    /// Shows a level that the animation has reached, and its bonus.
    void SetNextEquipProperty(const User_equip& nextEquip);

private:
    void OnCreate() override;
    void UpdateUI() override;
    void UpdateUINull() override { listMaterial.clear(); }

    void UpdateMatSelect(const Strengthening::Materials& listData);
    void UpdateSliderExp(const Ptr<User_equip>& ue, const Strengthening::Materials& list);
    void ShowWay(const User_equip& ue, bool hasMaterials);
    void ShowTop();
    /// Returns the experience from a level to the next one.
    int32_t SpanOf(int32_t lv) const;

    void OnClickClearFunc(const Ptr<EquipStrengthenMatCellVo>& obj);
    void OnClickNonFunc();
    void OnClickOneKeyAdd();
    void OnEquipLvUpClick(int32_t time);
    void EquipLvUpClickCallForApply(int32_t time);
    json::object Parameters(int32_t time) const;
    void Strengthened();
    void PlayResult();
    void RunFrames();
    void RunTime();
    void OnRunProgress(int32_t lv, int32_t exp, int32_t span);

    Ref<Widget> nextObj, obj_upgrade;
    std::vector<Ref<Label>> txtsLv, txtsPropertyLvUp; // two labels each: the current level, and the level after using the materials
    Ref<Label> txtGoldLvUp, txt_exp, txt_equipLv, txt_equipName, txt_equipType, txt_maxLv;
    Ref<Bar> sliderExp, sliderAddExp;
    Ref<EquipExpProg> expProg;
    Ref<ExpProgController> expController;
    Ref<Button> btnOneKey, btnUpgrade;
    std::vector<Ref<EquipStrengthenMatCell>> listCellMats;
    Ref<CommonCell> cell;
    Ref<EquipsSelectController> equipSelect;
    Ref<EquipStar> star;

    int32_t expVersion = 1; // how new experience is animated; 0: by EquipExpProg, 1: by ExpProgController
    Strengthening::Materials listMaterial;
    Ptr<User_equip> orgEquip, ueCopy; // the piece as it is, and a copy as it would be after using the materials
    Ptr<User_equip> apiOrgEquip, apiEquipCopy; // copies of `orgEquip` and `ueCopy`, made when the request is sent
    int32_t curTime = -1, cost = 0; // curTime: server time of the last request
};
