#pragma once

#include "features/equipment/model/strengthening.h"
#include "ui/common/equipment/equipworkpanel.h"

class CommonCell;
class EquipExpProg;
class EquipStar;
class EquipsSelectController;
class ExpProgController;

/// A place for a material of the strengthening panel.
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

/// Strengthens a piece: chips and spare pieces become experience for it.
class EquipUpgradeStrengthenController : public EquipWorkPanel {
public:
    void SetNextEquipProperty(const User_equip& nextEquip);

private:
    void OnCreate() override;
    void UpdateUI() override;
    void UpdateUINull() override { listMaterial.clear(); }

    void UpdateMatSelect(const Strengthening::Materials& listData);
    void UpdateSliderExp(const Ptr<User_equip>& ue, const Strengthening::Materials& list);
    void ShowWay(const User_equip& ue, bool hasMaterials);
    void ShowTop();
    /// The experience that a level needs.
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
    std::vector<Ref<Label>> txtsLv, txtsPropertyLvUp; // now, and after it
    Ref<Label> txtGoldLvUp, txt_exp, txt_equipLv, txt_equipName, txt_equipType, txt_maxLv;
    Ref<Bar> sliderExp, sliderAddExp;
    Ref<EquipExpProg> expProg;
    Ref<ExpProgController> expController;
    Ref<Button> btnOneKey;
    std::vector<Ref<EquipStrengthenMatCell>> listCellMats;
    Ref<CommonCell> cell;
    Ref<EquipsSelectController> equipSelect;
    Ref<EquipStar> star;

    int32_t expVersion = 1; // 0: the bar runs frame by frame, 1: in a fixed time
    Strengthening::Materials listMaterial;
    Ptr<User_equip> orgEquip, ueCopy; // as it is, and as the materials would make it
    Ptr<User_equip> apiOrgEquip, apiEquipCopy; // the same when the request left
    int32_t curTime = -1, cost = 0; // curTime: the second of the last request
};
