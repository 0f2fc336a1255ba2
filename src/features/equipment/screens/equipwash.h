#pragma once

#include "ui/common/equipment/equipworkpanel.h"

class CommonCell;
class EquipBtnLock;
class EquipGrowRow;
class EvoStar;

/// A button that locks an attribute. It has a different look for each state.
class EquipBtnLock : public Button {
public:
    bool isSelect() const { return _isSelect; }
    void isSelect(bool value);
    bool interactable() const { return touch == Touchable::On; }
    void interactable(bool value) { touch = value ? Touchable::On : Touchable::Off; }

private:
    Ref<Widget> statusNormal, statusSelect;
    bool _isSelect = false;
};

/// An additional attribute of the piece, with its lock.
class EquipWashLine : public Row {
public:
    Ref<EquipGrowRow> growth;
    Ref<EquipBtnLock> lock;
};

/// The panel for engraving, which gives a piece new additional attributes with random values. The player can keep the old ones
/// nevertheless.
class EquipWashPanel : public EquipWorkPanel {
private:
    void OnCreate() override;
    void UpdateUI() override;
    void ChangeValue();

    void setCandWash();
    void setSaveWash();
    void ShowLines(size_t first, const std::vector<Ptr<struct User_equip_grow>>& lines, bool isLockable);
    void SetUsable(Button& button, bool isUsable);
    void mathLockSpart();
    int32_t Locked(size_t upTo) const;

    void onClickLock(int32_t index);
    void onClickWash();
    void onClickSaveOld() { Choose(0); }
    void onClickSaveNew() { Choose(1); }
    void Choose(int32_t type);

    Ref<Label> txt_equipName, txt_lv, txt_LockSpart, txt_WashSpart, txt_WashGold;
    Ref<CommonCell> cell;
    Ref<EvoStar> evoStar;
    std::vector<Ref<EquipWashLine>> obj_prop; // eight rows: the four current attributes, and the four new ones
    Ref<Button> btnWash, btnOldSave, btnNewSave;
    Ref<Widget> candidates, nothingYet, lockPrice, pearlPrice;
    // lockMoney: pearls for the locks; washMoney, washGold: pearls and gold for the engraving
    int32_t lockMoney = 0, washMoney = 0, washGold = 0;
    std::string lockedFor_; // identifies the piece and the attributes for which the locks are set
};
