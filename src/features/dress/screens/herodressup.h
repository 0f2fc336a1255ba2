#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class HeroModel;
class TabController;
struct Base_dress;
struct User_dress;
struct User_dress_pieces;
struct User_pet;

enum class piecefashionType : int32_t { piece, fashion };

/// An entry of the page: a costume that the player has, one that is still to be had, or pieces.
struct HeroUpDressUpCellVo {
    Ptr<User_dress> ud;
    Ptr<Base_dress> bd;
    Ptr<User_dress_pieces> udp;
    bool isSelect = false;

    /// The id of the costume.
    int32_t Did() const;
};

class HeroUpDressUpCell : public UIDataController<HeroUpDressUpCellVo> {
private:
    void UpdateUI() override;
    void UpdateUINull() override;
    void ShowOwned();
    void ShowMissing();

    Ref<CommonCell> cell;
    Ref<Widget> obj_select, obj_new, img_tip_try, img_tip_clear, img_lock, img_tip_equip;
};

/// What a costume adds to the heroes.
class HeroUpDressUpPropertyPanel : public Column {
public:
    void SetData(const Base_dress& row);

private:
    Ref<Label> txt_name, txt_property, txt_skill_info;
};

/// The costumes of the main role, and the pieces that make them. A click tries a costume on.
class HeroUpDressUpController : public UIViewController<> {
public:
    static inline Ref<HeroUpDressUpController> Instance; // null while the page is closed

    /// The lists of both tabs.
    static std::vector<Ptr<HeroUpDressUpCellVo>> Fashion();
    static std::vector<Ptr<HeroUpDressUpCellVo>> Pieces();

    void UpdateCurStatus();
    void OnClickClothesPiece();

private:
    static constexpr int32_t pageNum = 15;

    void OnCreate() override;
    void OnBeforeShow() override;
    void OnAfterHide() override;
    void OnRoleChanged(Ptr<User_pet> role);
    void OnPick(int32_t row);
    void OnClickChangePage(int32_t by);
    void OnClickClothesPress();
    void TryOn();

    // The detail area
    void SetCurSelectInfo();
    void ShowOwned(const User_dress& dress);
    void ShowMissing(const Base_dress& row);
    void ShowPieces(const User_dress_pieces& pieces);
    void ShowCostume(const Base_dress& row);
    void ShowButtons(std::initializer_list<Ref<Button>> shown);
    void updataTime();

    // Requests
    void Ask(const std::string& request, int32_t text);
    void OnClickEquipBuron();
    void OnClickNoEquipBuron() { Ask("Dress.drop", 1527); }
    void OnClickBuy();
    void OnClickDeblocking();
    void OnClickExchange();
    void OnClickCloseObj();
    void OnClickResolve_pieces();
    void DelectDress();
    void OnClickCollection();
    void OnClickFitting();
    void OnClickHelp();

    Ref<HeroModel> heroModel;
    Ref<TabController> tab;
    Ref<TableView> container, fashionContent;
    Ref<Label> txt_page, txt_name, txt_info, txt_road, txt_have_time, txt_number, txt_price;
    Ref<Widget> obj_none, obj_info, obj_BuyFashion, obj_price;
    Ref<CommonCell> cell_dress;
    Ref<HeroUpDressUpPropertyPanel> PropertyPanel;
    Ref<Button> btn_undress, btn_dress, btn_Deblocking, btn_Buy, btn_Resolve;

    piecefashionType view_ = piecefashionType::fashion;
    int32_t curPage_ = 0, curId_ = 0, maxPage_ = 0;
    int32_t showtime_ = -1; // the server's second at which the shown costume ends, or -1
    std::vector<Ptr<HeroUpDressUpCellVo>> shown_; // this page's entries
    Ptr<HeroUpDressUpCellVo> selectDress_;
};
