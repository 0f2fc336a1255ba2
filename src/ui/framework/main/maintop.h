#pragma once

#include "ui/framework/cells/pieces.h"
#include "platform/ui/widgets.h"

/// The player's level, name, power and money at the top of the main screen, and the money fields of the title bar. Those
/// show what the open screen spends: it registers the currency for as long as it is open.
class MainTop : public Component {
public:
    static Ref<MainTop> instances();

    /// Currencies go by the id of the item that stands for them. Those without one have keys of their own.
    static constexpr int32_t GIFT = -2, REIKI = -3, POINT = -4, CRISTAL = -5, LOVE = -6;
    /// Counted, so that two screens may ask for the same one.
    static void SetMoneyTypeDic(int32_t key, bool isAdd);
    static int32_t GetMoneyTypeDic(int32_t key);
    /// What the plus beside a currency does, where a feature sells it: `static const bool known = MainTop::OnAdd(1218, ...);`
    static bool OnAdd(int32_t key, std::function<void()> add);

    void upDataUI();
    void updatePower();
    /// The strip behind the title bar.
    void TopBgHandle(bool isShow);

    // How lists of heroes are sorted. They listen, and draw themselves anew: type, quality (-1: all), lowest level first.
    Signal<int32_t, int32_t, bool> EvtSortClickAll;
    void ClickSortAll(int32_t index);
    void ClickSortQuality(int32_t quality);
    void ClickSortLv();
    void SetDefaltSort();

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { CancelLater("UpServerTime"); }
    void ShowExp();
    void ShowMoney();
    void UpServerTime();
    void ClickAddAction();
    void ClickAddGold();
    void ClickSpar();
    void ShowSort();
    void TellSort();

    Ref<Label> txt_lv, txt_name, txt_power, txt_vipLv, txt_exp, txtServerTime;
    Ref<Bar> img_exp;
    Ref<Purse> action, gold, spar, actionP, goldP, sparP;
    Ref<Widget> btn_FirstRecharge, img_Bg;
    std::vector<Ref<Widget>> lvLabs; // the highest level first, and the lowest
    int32_t currHeroType = -1, quality_ = -1;
    bool isLvSortUp = false;
};
