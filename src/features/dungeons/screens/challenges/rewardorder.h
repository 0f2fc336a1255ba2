#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
struct Base_rewardorder_enemy;
struct User;

/// A bounty on the wall: whom it is for, and what it adds to the fight and to the pay.
struct RewardOrder_type_cellVo {
    Ptr<Base_rewardorder_enemy> base_;
    int32_t status = 0; // 2: done
    bool bSelect = false;
    int32_t Index = 0; // in the whole offer
    int32_t fight = 0, award = 0;
};

class RewardOrder_type_cell : public UIDataController<RewardOrder_type_cellVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> icon;
    Ref<Image> img_job;
    Ref<Label> txt_hero_number, txt_icon_number;
    std::vector<Ref<Widget>> obj_status; // free, open, done
    Ref<Widget> obj_select;
};

/// One of the three orders that were chosen. Without data it is an empty frame.
class RewardOrder_frame : public Box {
public:
    void SetData(const Ptr<RewardOrder_type_cellVo>& order);

private:
    Ref<Widget> filled, empty;
    Ref<Image> ri_hero, img_property;
    Ref<Label> txtName, txt_frame_number, txt_frame_icon_number, txt_frame_fight;
};

/// Bounty orders: up to three are fought in one battle, by one hero.
class RewardOrder : public UIViewController<> {
public:
    void OnClickFrame();
    void OnClickConfirm();
    void ReturnMain();
    void OnClickFight();
    void OnClickChangeHero();
    void OnClickReset();
    void OnClickHelp();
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
    bool isFirst = true, b_reset = true; // b_reset: new orders can be had today
};
