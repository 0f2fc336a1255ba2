#pragma once

#include "ui/framework/cells/pieces.h"
#include "platform/ui/widgets.h"

class QualityDropDown;

/// Shows the player's level, name, power and money at the top of the main screen, and the currencies in the title bar. Each
/// screen registers the currencies that it needs there while it is open.
class MainTop : public Component {
public:
    static Ref<MainTop> instances();

    /// Currencies are identified by the id of the item that represents them. Those without an item have these keys.
    static constexpr int32_t GIFT = -2, REIKI = -3, POINT = -4, CRISTAL = -5, LOVE = -6;
    /// Adds or removes a currency. Calls are counted, as two screens may need the same one.
    static void SetMoneyTypeDic(int32_t key, bool isAdd);
    /// Returns how many open screens need this currency in the title bar.
    static int32_t GetMoneyTypeDic(int32_t key);
    /// Registers the action of the plus beside a currency, for features that sell it: `static const bool registered =
    /// MainTop::OnAdd(1218, ...);`
    static bool OnAdd(int32_t key, std::function<void()> add);

    void upDataUI();
    void updatePower();
    /// Shows or hides the background of the title bar.
    void TopBgHandle(bool isShow);

    // Sent when the player changes how heroes are sorted: type, quality (-1: all), lowest level first. Lists of heroes update
    // themselves.
    Signal<int32_t, int32_t, bool> EvtSortClickAll;
    void ClickSortAll(int32_t index);
    void ClickSortQuality(int32_t quality);
    void ClickSortLv();
    /// Shows all heroes again, the highest level first. Lists of heroes call it when they are created.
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
    Ref<Tabs> tabSort;
    Ref<QualityDropDown> qulaityDropdown;
    Ref<Purse> action, gold, spar, actionP, goldP, sparP; // the last three are in the title bar
    Ref<Widget> btn_FirstRecharge, img_Bg;
    std::vector<Ref<Widget>> lvLabs; // labels for "highest level first" and "lowest level first"
    int32_t currHeroType = -1, quality_ = -1;
    bool isLvSortUp = false;
};
