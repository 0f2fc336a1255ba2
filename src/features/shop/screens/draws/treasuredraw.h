#pragma once

#include "features/shop/screens/draws/treasureaward.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"

class CommonCell;
struct Base_box_treasure;

/// One of the chests, with its price and a button that shows the possible content.
class LotteryDrawCardV2_token : public Column {
public:
    void SetData(const Ptr<Base_box_treasure>& row);

    Signal<> choose, preview;

private:
    void OnClickChoose() { choose(); }
    void OnClickPreview() { preview(); }

    Ref<Image> img;
    Ref<Label> txtName, txt_number;
};

/// A possible prize in a chest, with its probability, or 0 if that is unknown.
struct LotteryDrawCardV2_previewVo {
    std::string award;
    float probability = 0;
};

class LotteryDrawCardV2_previewCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<CommonCell> icon;
    Ref<Label> txt_name, txt_probability;
};

/// The page with three chests. Each gives ten awards at once, for a key or for pearls.
class LotteryDrawCardV2 : public Box {
public:
    /// The parts of the page: the three chests, the possible content of one, the chosen chest with its price, and the drawn awards.
    enum class Page : uint8_t { Token, Preview, Expense, Award };
    void OnClickOpenView(Page page);
    /// Goes back to the three chests.
    void OnClickReturnMain();
    /// Reveals the awards of the free draw on the main screen.
    void ShowFree(const std::string& awards);
    /// Opens the same chest again. Its price is shown first, unless the player wants no question today.
    void OnClickAgain();
    /// Returns whether the awards are revealed automatically.
    bool IsTenClickShow() const { return lotteryType != LotteryType::Free && toggleClickShow->On(); }
    /// Returns the picture of the chosen chest.
    std::string Picture() const;

    Signal<> callEquip; // called when the player wants to see the draws that cost tickets

    LotteryType lotteryType = LotteryType::Common;

private:
    void OnCreate() override;
    void OnStart() override;
    void UpdateUICardInfo();
    void OnChangeToggleTenShow(bool isOn);
    void OnChangeToggleEnter(bool isOn);
    void OnClickSelectToken(int32_t index);
    void OnClickPreview(int32_t index);
    void OnClickConfirm();
    void OnClickCancel() { OnClickReturnMain(); }
    void OnClickCallEquip() { callEquip(); }
    void OnDrawn(const json::object& reply);
    void OpenExpense();
    bool HasCostMoney(int32_t index) const;

    Ref<Toggle> toggleClickShow, toggleClickEnter;
    Ref<Widget> obj_token, obj_preview, obj_expense, light;
    Ref<Button> obj_btn_equip;
    Ref<LotteryDrawCardV2_award> award;
    std::vector<Ref<LotteryDrawCardV2_token>> tokens;
    Ref<Label> txtName, txtChest, txt_number;
    Ref<List> preview1, preview2;
    Ref<Image> imgChest;
    std::vector<Ptr<Base_box_treasure>> base_Box_Treasures;
    int32_t i_token_index = 0;
    ClickGuard guard_ { 2 };
};
