#pragma once

#include "data/base/fwdrows.h"
#include "ui/framework/views/uiviewcontroller.h"

class SuperEquipADController;
class SuperEquipSoul;
class SuperEquipWishController;
class TabController;
struct User_artifact;

/// The tab with the description of an artifact, or with the condition to get it.
class SuperEquipPropertyInfo : public Column {
public:
    /// Shows the description of an artifact or, if `user_artifact` is null, how the player can get it. Hides the tab if `isShow` is
    /// false.
    void SetData(const Ptr<User_artifact>& user_artifact, bool isShow, const Ptr<Base_artifact>& baseArtifact);

private:
    Ref<Label> txtInfo, txtInfoY, txtPower;
};

/// An effect in which a number, such as the new multiplier of an artifact's soul, rises from the artifact.
class SuperEquipEffUp : public Box {
public:
    void SetText(const std::string& num) { txtNum->text = num; }

private:
    Ref<Label> txtNum;
};

/// The screen of the artifacts, which are shown on a carousel with four places. The tabs are about the artifact in front.
class SuperEquipController : public UIViewController<> {
public:
    /// Returns the screen, or null if it doesn't exist.
    static Ref<SuperEquipController> instance();

    /// Updates the red dots: those of the tabs for the artifact in front, and a common one for all others.
    void UpdateCurRedStatus();
    void UpdateRedActive(size_t index, bool value);
    void UpdateRedMessage();
    /// Plays the effect for a new level of the artifact's soul. SuperEquipSoulUpSp() plays the one for a new multiplier, `num`.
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
    /// Returns the artifacts in the order of their places: first the player's own, then the others. Places that stay empty are null.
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
    std::vector<Ref<Widget>> reds; // the tabs, on which red dots are shown
    Ref<Widget> redTab; // a red dot for the artifacts that aren't in front
    Ptr<User_artifact> selectArtifact;
    int32_t selectIndex = 0, selectTabIndex = 1;
    float angle_ = 0, rotTarZ = 0; // the carousel's angle, and the angle to which it is turning, in degrees
    bool isInit = true;
};
