#pragma once

#include "ui/common/equipment/equipworkpanel.h"

class CommonCell;
class EquipBtnLock;
class EquipGrowRow;
class EvoStar;

/// A lock that keeps an attribute: a button with a look for each state.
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

/// One attribute with its lock.
class EquipWashLine : public Row {
public:
    Ref<EquipGrowRow> growth;
    Ref<EquipBtnLock> lock;
};

/// Rolls the attributes of a piece anew. The player keeps the old ones or takes the new ones.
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
    std::vector<Ref<EquipWashLine>> obj_prop; // four as they are, then four that were rolled
    Ref<Button> btnWash, btnOldSave, btnNewSave;
    Ref<Widget> candidates, nothingYet, lockPrice, pearlPrice;
    int32_t lockMoney = 0, washMoney = 0, washGold = 0; // pearls for the locks; pearls and gold for the recast
    std::string lockedFor_; // the piece and attributes that the player's locks are for
};
