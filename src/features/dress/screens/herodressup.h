#pragma once

#include "data/dress/wardrobe.h"
#include "platform/data.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/pagemanage.h"
#include "ui/framework/views/uiviewcontroller.h"

class Countdown;
class HeroModel;
class TabController;
struct User_pet;

/// A cell with a costume or with pieces of one, and marks for its state.
class HeroUpDressUpCell : public UIDataController<HeroUpDressUpCellVo> {
public:
    std::function<void(const Ptr<HeroUpDressUpCellVo>&)> OnClickCell;

private:
    void OnCreate() override;
    void UpdateUI() override;
    void UpdateUINull() override;
    void ShowOwn();
    void ShowOther();

    Ref<CommonCell> cell;
    Ref<Widget> obj_select, obj_new, img_tip_try, img_tip_clear, img_lock, img_tip_equip;
};

/// The attributes that a costume gives while it is worn.
class HeroUpDressUpPropertyPanel : public Column {
public:
    void SetData(const Base_dress& row);

private:
    Ref<Label> txt_name, txt_skill_info;
    std::vector<Ref<Label>> txt_array_property;
};

/// The page for costumes in the main role's window. The figure beside it tries on the selected costume.
class HeroUpDressUpController : public UIDataController<User_pet> {
public:
    static Ref<HeroUpDressUpController> Instance();
    /// Updates the list and the selected entry.
    void UpdateCurStatus();
    /// Opens the list of pieces.
    void ShowPieces();

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void UpdateUI() override;
    void UpdateUINull() override { UpdateCurStatus(); }
    void OnUserChanged();

    void OnTab(int32_t index);
    void OnClickCellFunc(const Ptr<HeroUpDressUpCellVo>& vo);
    void DrawPage();
    /// Shows a costume on the figure, or its usual look if `row` is null.
    void Try(const Ptr<Base_dress>& row) const;
    void TryOn();

    void SetCurSelectInfo();
    void ShowCostume(const Base_dress& row);
    void ShowOwn(const User_dress& dress);
    void ShowOther(const Base_dress& row);
    void ShowPiece(const User_dress_pieces& pieces);

    void OnClickEquipBuron(); // puts the selected costume on
    void OnClickNoEquipBuron(); // takes the selected costume off
    /// Puts on the selected costume and takes off all others. OnClickUnDressUp() takes off all of them.
    void OnClickDressUp();
    void OnClickUnDressUp();
    void WearLook(json::value costumes);
    void OnClickBuy();
    void OnClickDeblocking(); // unlocks the selected costume
    void OnClickExchange();
    void OnClickCloseObj();
    void OnClickResolve_pieces();
    void OnClickCollection();
    void OnClickFitting();
    /// Requests that the server removes expired costumes.
    static void DelectDress();
    /// Sends a request about the selected entry. After the reply, the page is updated and a notice with the number `text` is shown.
    void Ask(const char* request, int32_t text, std::function<void(const json::object&)> done = {});
    static void RefreshHeroes();

    Ref<TabController> tab;
    Ref<Widget> container, obj_info, obj_none, obj_BuyFashion;
    Ref<CommonCell> cell_dress;
    Ref<Label> txt_name, txt_info, txt_road, txt_have_time, txt_number;
    Ref<Countdown> timeLeft; // the countdown in the label txt_have_time
    Ref<HeroUpDressUpPropertyPanel> PropertyPanel;
    Ref<Button> btn_undress, btn_dress, btnAlone, btnNothing, btn_Deblocking, btn_Buy, btn_Resolve;
    Ref<List> fashionContent;
    std::vector<Ref<HeroUpDressUpCell>> listDressCell;
    Ptr<HeroUpDressUpCellVo> selectDress;
    Ref<PageManage> pages;
    int32_t curId = 0;
    int32_t vip_ = 0; // the VIP level at the last update
    bool isFirstPage_ = true; // whether the list shows its first page after the next update
    bool isTrying = false; // whether the figure is trying on the selected costume
    piecefashionType _piecefashionType = piecefashionType::fashion;
};
