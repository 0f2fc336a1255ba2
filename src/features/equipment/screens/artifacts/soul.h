#pragma once

#include "data/base/fwdrows.h"
#include "data/fights/property.h"
#include "ui/framework/views/uiviewcontroller.h"

class SuperEquipSoul;
struct User_artifact;

/// The panel in which the player buys saved souls for pearls. Souls are saved when new ones come while he already has the highest number.
class SuperEquipGetSoul : public Box {
public:
    /// Opens the panel with the number and the price of the saved souls.
    void SetData();

private:
    void OnClickGet();
    void OnClickVip();
    void OnClickCloseUI();

    Ref<Label> txtInfo, txtSoul, txtGetPrice;
    Ref<Button> btnGetPrice;
};

/// The panel in which the player gives souls to an artifact: some with each tap, and more as long as the button is held.
class SuperEquipSoul : public Column {
public:
    /// Shows the soul of an artifact. Hides the tab if `isShow` is false or the artifact is null.
    void SetData(const Ptr<User_artifact>& _user_artifact, bool isShow);
    /// Updates the shown number of the player's souls.
    void UpdateUserSoul();

private:
    void OnCreate() override;
    void OnDisable() override;
    void OnSoulChanged();
    void RevertSoul();
    void OnClickAdd();

    void OnPointerDown();
    void OnPointerUp();
    void delayAdd();
    void RequestAddSoul();
    Routine RequestRoutine();
    Routine AddSoulRoutine();
    void ShowFed(int32_t fed);
    void ShowProperties();
    std::string AddSoulProperty(PropertyField field, bool isForRole) const;

    Ref<Bar> uiSliderController;
    Ref<SuperEquipGetSoul> superEquipGetSoul;
    Ref<Label> txtProperty1, txtProperty2, txtPropertyUp1, txtPropertyUp2, txtInfoLv, txtNeedSoul, txtSoul;
    Ref<Widget> addEff;
    Ptr<User_artifact> userArtifact;
    Ptr<Base_artifact_soul> curBaseSoul, nextBaseSoul, nextBaseSoulSp;
    std::array<Property, 2> nextAddProperty; // the attributes that the next level adds, for the main role and for heroes
    RoutineHandle counting_;
    bool adding = false, isPointUp = true, isCanSoul = true;
    bool hasFed_ = false; // whether souls were given since the button was pressed
};
