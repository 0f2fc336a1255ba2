#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/views/uiviewcontroller.h"

class SuperEquipADController;
class SuperEquipSoul;
class SuperEquipWishController;
class TabController;
struct User_artifact;

/// What an artifact is, or how to get it.
class SuperEquipPropertyInfo : public Column {
public:
    void SetData(const Ptr<User_artifact>& user_artifact, bool isShow, const Ptr<Base_artifact>& baseArtifact);

private:
    Ref<Label> txtInfo, txtInfoY, txtPower;
};

/// A number that rises from an artifact, such as a new multiplier.
class SuperEquipEffUp : public Box {
public:
    void SetText(const std::string& num) { txtNum->text = num; }

private:
    Ref<Label> txtNum;
};

/// The player's artifacts on a carousel of four places, and what can be done with the one in front.
class SuperEquipController : public UIViewController<> {
public:
    /// The screen while it exists, or null.
    static Ref<SuperEquipController> instance();

    void UpdateCurRedStatus();
    void UpdateRedActive(size_t index, bool value);
    void UpdateRedMessage();
    /// Celebrate a new soul level, and a new multiplier.
    void SuperEquipSoulUp();
    void SuperEquipSoulUpSp(const std::string& num);
    Any LeftWith() const override { return selectIndex; }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnValueChanged();
    Routine SwitchOn();

    void OnClickBtnLeft() { Turn(-1); }
    void OnClickBtnRight() { Turn(1); }
    void Turn(int32_t by);
    void PlaceAll();
    void OnClickSelectTab(int32_t selectIndex);
    void SelectTab(int32_t selectIndex);
    void UpdateUI();
    void UpdateSuperEquipIcon();
    void SetHideTab(bool isGrey);
    /// The artifacts in the order of their places: those that the player has, then the others.
    std::vector<Ptr<Base_artifact>> Places() const;
    Ptr<User_artifact> At(size_t place) const;

    std::vector<Ref<Widget>> rectSuperEquip;
    std::vector<Ref<Image>> superEquipRen;
    Ref<Label> txtName;
    Ref<TabController> tabController;
    Ref<Widget> parentObj;
    Ref<SuperEquipPropertyInfo> superEquipPropertyInfo;
    Ref<SuperEquipADController> superEquipAD;
    Ref<SuperEquipSoul> superEquipSoul;
    Ref<SuperEquipWishController> superEquipWish;
    std::vector<Ref<Widget>> reds; // the tabs, for their red dots
    Ref<Widget> redTab; // marks that another artifact has news
    Ptr<User_artifact> selectArtifact;
    int32_t selectIndex = 0, selectTabIndex = 1;
    float angle_ = 0, rotTarZ = 0; // of the carousel, and where it turns to, in degrees
    bool isInit = true;
};
