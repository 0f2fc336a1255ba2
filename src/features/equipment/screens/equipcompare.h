#pragma once

#include "data/equipment/equipcompare.h"
#include "features/equipment/screens/equipinfo.h"

/// A window that shows a worn piece, or compares a spare piece with the one that the hero wears.
class TipEquipCompareController : public UIViewController<TipEquipCompareVo> {
private:
    void OnBeforeShow() override;
    void UpdateUI() override;
    void Fill(size_t panel, const Ptr<User_equip>& piece);

    void OnClickEquipUnDress(const Ptr<EquipInfoData>& da);
    void OnClickEquipReplace(const Ptr<EquipInfoData>& da);
    void OnClickEquipDress(const Ptr<EquipInfoData>& da);
    void PutOn(const Ptr<EquipInfoData>& da, bool isReplaced);
    void IsOn(const Ptr<TipEquipCompareVo>& vo, bool isReplaced);
    void OnClickClose();

    std::vector<Ref<EquipInfoController>> cells;
    Ref<Widget> next;
    int32_t curCar = 1; // the hero's career before the piece was put on
};

/// A window that shows one piece without buttons. The argument is the player's piece or a row of base_equip.
class EquipInfoTip : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnClickClose();

    Ref<EquipInfoController> cell;
};
