#pragma once

#include "features/equipment/model/equipcompare.h"
#include "features/equipment/screens/equipinfo.h"

/// A worn piece by itself, or a spare one beside what the hero wears in its place.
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
    int32_t curCar = 1; // the hero's career before the change
};

/// One piece, only to look at. It is opened with the piece, or with its row for one that nobody has yet.
class EquipInfoTip : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnClickClose();

    Ref<EquipInfoController> cell;
};
