#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class HeroModel;
class HeroPetCardInfo;
struct Base_copyactivity_famous;
struct User_copyactivity_famous_show;

/// A day of the calendar, with the hero who can be challenged on it.
class HeroCustomsPass : public UIDataController<User_copyactivity_famous_show> {
private:
    void UpdateUI() override;

    Ref<HeroPetCardInfo> img_hero;
    Ref<Widget> img_lock, img_select;
    Ref<Label> txt_status;
};

/// A challenge in which the player fights against a famous hero, another one each day.
class HeroContents : public UIViewController<> {
public:
    void OnClickDay(int32_t row);
    void OnClickFight();
    void OnClickBtnBuy();

    /// The day that is shown. It is static, because its cell reads it to highlight itself.
    static int32_t selectedCid;

private:
    void OnStart() override;
    void OnAfterShow() override;
    void OnBeforeHide() override;
    static void ShowTopBackground(bool isShown);
    void SetData();
    void ShowHero(int32_t cid);
    void ShowAttempts();
    int32_t AttemptsLeft() const;
    void ToFight();
    /// Offers to buy another attempt, or shows a notice that no more can be bought.
    void Buy();

    Ref<Label> txt_hero_tip, txt_number, txt_strength_number, txtName, txtInfo;
    Ref<Image> img_profession;
    Ref<Widget> costRow;
    Ref<List> days;
    Ref<CellItemList> awards;
    Ref<HeroModel> heroModel;
    Ref<Button> btnFight, btnBuy;
    // currTime: server time of the last press on the button for the fight; costAction: the stamina that the fight costs
    int32_t currTime = 0, costAction = 0;
};
