#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
struct Base_rewardorder_enemy;
struct User;

/// A bounty order: the enemy, its strength and the award.
struct RewardOrder_type_cellVo {
    Ptr<Base_rewardorder_enemy> base_;
    int32_t status = 0; // 1: the order can be chosen, 2: it has been fulfilled
    bool bSelect = false;
    int32_t Index = 0; // index among the orders of all three lists
    int32_t fight = 0, award = 0;
};

class RewardOrder_type_cell : public UIDataController<RewardOrder_type_cellVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> icon;
    Ref<Image> img_job;
    Ref<Label> txt_hero_number, txt_icon_number;
    std::vector<Ref<Widget>> obj_status; // widgets for the three states of an order: chosen, not chosen, fulfilled
    Ref<Widget> obj_select;
};

/// A frame for one of the three chosen orders. It is empty if `order` is null.
class RewardOrder_frame : public Box {
public:
    void SetData(const Ptr<RewardOrder_type_cellVo>& order);

private:
    Ref<Widget> filled, empty;
    Ref<Image> ri_hero, img_property;
    Ref<Label> txtName, txt_frame_number, txt_frame_icon_number, txt_frame_fight;
};

/// Bounty orders: the player chooses up to three, and one hero fights them in a single battle.
class RewardOrder : public UIViewController<> {
public:
    /// Opens the page on which the player chooses orders.
    void OnClickFrame();
    void OnClickConfirm();
    /// Goes back to the main page. A choice that wasn't confirmed is discarded.
    void ReturnMain();
    void OnClickFight();
    void OnClickChangeHero();
    void OnClickReset();
    void OnClickHelp();
    /// Chooses an order, or takes the choice back.
    void OnClickList(int32_t list, int32_t row);
    void OnClickFirst(int32_t row) { OnClickList(0, row); }
    void OnClickSecond(int32_t row) { OnClickList(1, row); }
    void OnClickThird(int32_t row) { OnClickList(2, row); }

private:
    using Orders = std::vector<Ptr<RewardOrder_type_cellVo>>;

    void OnStart() override;
    void OnAfterShow() override;
    void OnRecordsChanged() override { ChangeHeroHandle(); }
    void Entered();
    void RenewOffer();
    void InitView();
    void ToEnter();
    void ShowChoice();
    void ShowLists();
    void ChangeHeroHandle();
    void ResetNumberHandle();
    void OnUser(Ptr<User>) { ResetNumberHandle(); }

    Ref<Widget> mainPage, selectPage, obj_tip;
    std::vector<Ref<RewardOrder_frame>> frames;
    std::vector<Ref<Image>> img_multiple;
    std::vector<Ref<List>> rewardOrder_Types;
    Ref<Label> txt_reset_num, txt_multiple_number, txt_recommend_fight, txt_fight, txtChosen;
    Ref<CommonCell> icon_hero;
    Ref<Button> btnFight, btnReset;
    std::array<Orders, 3> offer_;
    Orders chosen_, temporary_;
    int32_t i_recommend_fight = 0;
    // isFirst: whether the offered orders haven't been read yet; b_reset: whether the player can get new orders today
    bool isFirst = true, b_reset = true;
};
