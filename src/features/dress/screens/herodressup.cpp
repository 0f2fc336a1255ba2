#include "features/dress/screens/herodressup.h"

#include "core/game/func.h"
#include "core/game/singleton.h"
#include "data/ports/dataport.h"
#include "data/ports/search.h"
#include "data/ports/user.h"
#include "data/records/dress.h"
#include "data/records/pet.h"
#include "data/tables/dresses.h"
#include "data/tables/language.h"
#include "features/dress/model/dressport.h"
#include "features/dress/model/dressrules.h"
#include "features/heroes/model/petport.h"
#include "platform/values/lists.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maintop.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(HeroUpDressUpCell, cell, obj_select, obj_new, img_tip_try, img_tip_clear, img_lock, img_tip_equip)
DESCRIBE(HeroUpDressUpPropertyPanel, txt_name, txt_property, txt_skill_info)
DESCRIBE(HeroUpDressUpController, heroModel, tab, container, fashionContent, txt_page, txt_name, txt_info, txt_road, txt_have_time,
    txt_number, txt_price, obj_none, obj_info, obj_BuyFashion, obj_price, cell_dress, PropertyPanel, btn_undress, btn_dress, btn_Deblocking,
    btn_Buy, btn_Resolve, OnPick, OnClickChangePage, OnClickClothesPress, OnClickClothesPiece, updataTime, OnClickEquipBuron,
    OnClickNoEquipBuron, OnClickBuy, OnClickDeblocking, OnClickCloseObj, OnClickResolve_pieces, OnClickCollection, OnClickFitting,
    OnClickHelp)

using M::Language;

// Chips come from pieces.
static const bool registered = MainTop::OnAdd(18, [] {
    if (const auto page = HeroUpDressUpController::Instance)
        page->OnClickClothesPiece();
});

static std::string Say(int32_t text, Language::Arguments arguments = {}) { return Language::DebugGet(text, arguments); }

int32_t HeroUpDressUpCellVo::Did() const { return ud ? ud->did : bd ? bd->id : udp ? udp->did : 0; }

// A cell

void HeroUpDressUpCell::UpdateUINull()
{
    cell->Shown(false);
    for (const Ref<Widget>& mark : { obj_select, obj_new, img_tip_try, img_tip_clear, img_lock, img_tip_equip })
        mark->Shown(false);
}

void HeroUpDressUpCell::UpdateUI()
{
    UpdateUINull();
    const auto shown = New<CommonCellData>(data->ud ? Any(data->ud) : data->bd ? Any(data->bd) : Any(data->udp));
    shown->hideNum = !data->udp;
    cell->Shown(true);
    cell->Data(shown);
    cell->setGrey(false, true);
    obj_select->Shown(data->isSelect);
    if (data->ud)
        ShowOwned();
    else if (data->bd)
        ShowMissing();
}

void HeroUpDressUpCell::ShowOwned()
{
    const User_dress& dress = *data->ud;
    img_tip_equip->Shown(dress.isequip);
    img_tip_try->Shown(data->isSelect && !dress.isequip);
    obj_new->Shown(dress.isshow);
    cell->setGrey(dress.validtime != -1 && Singleton::Instance()->curServerTime() >= dress.validtime, true);
}

void HeroUpDressUpCell::ShowMissing()
{
    const bool isReady = DataPort::dress->IsReadyToMerge(*data->bd) && !DataPort::dress->IsOwnedForGood(*data->bd);
    img_lock->Shown(!isReady);
    img_tip_clear->Shown(isReady);
    img_tip_try->Shown(data->isSelect && !isReady);
    cell->setGrey(!isReady, true);
}

void HeroUpDressUpPropertyPanel::SetData(const Base_dress& row)
{
    txt_name->text = Say(1550);
    std::vector<std::string> lines;
    Property shares, amounts;
    shares.InitValueFromJson(row.property, "%", false, true);
    amounts.InitValueFromJson(row.property, "", false, true);
    for (const std::string& line : shares.ToStringArray(" +", true))
        lines.push_back(Say(1551) + line);
    std::ranges::copy(amounts.ToStringArray(" +"), std::back_inserter(lines));
    txt_property->text = values::Join(lines, "\n");
    txt_skill_info->Shown(!row.skill_info.empty());
    txt_skill_info->text = Say(1552) + row.skill_info;
}

// The lists

std::vector<Ptr<HeroUpDressUpCellVo>> HeroUpDressUpController::Fashion()
{
    const int32_t sex = DressRules::Sex();
    std::vector<Ptr<HeroUpDressUpCellVo>> list;
    auto owned
        = Where(DataPort::dress->GetUserDresses(), [&](const User_dress& dress) { return dress.isgain && dress.BaseDress()->sex == sex; });
    std::ranges::stable_sort(owned, {}, [](const auto& dress) { return dress->did; });
    for (const auto& dress : owned)
        list.push_back(New<HeroUpDressUpCellVo>(HeroUpDressUpCellVo { .ud = dress }));
    for (const auto& row : DataPort::dress->ListBaseDress.All()) {
        const auto dress = DataPort::dress->GetUserDressId(row->id);
        if (row->isopen == 1 && row->sex == sex && !(dress && dress->isgain))
            list.push_back(New<HeroUpDressUpCellVo>(HeroUpDressUpCellVo { .bd = row }));
    }
    return list;
}

std::vector<Ptr<HeroUpDressUpCellVo>> HeroUpDressUpController::Pieces()
{
    std::vector<Ptr<HeroUpDressUpCellVo>> list;
    for (const auto& pieces : DataPort::dress->queuePieces)
        if (pieces->num >= 1 && DataPort::dress->ListBaseDress.Find(pieces->did))
            list.push_back(New<HeroUpDressUpCellVo>(HeroUpDressUpCellVo { .udp = pieces }));
    return list;
}

// The page

void HeroUpDressUpController::OnCreate()
{
    UIViewController::OnCreate();
    Instance = *this;
    DataPort::dress->onValueChanged.Add(*this, &HeroUpDressUpController::UpdateCurStatus);
    DataPort::pet->OnMainRoleValueChanged.Add(*this, &HeroUpDressUpController::OnRoleChanged);
}

void HeroUpDressUpController::OnBeforeShow()
{
    obj_BuyFashion->Shown(false);
    heroModel->Data(DataPort::user->Role());
    OnClickClothesPress();
}

void HeroUpDressUpController::OnAfterHide()
{
    CancelLater("updataTime");
    DelectDress();
}

/// What the role wears has changed. The costume that is looked at stays on.
void HeroUpDressUpController::OnRoleChanged(Ptr<User_pet> role)
{
    heroModel->Data(role);
    TryOn();
}

void HeroUpDressUpController::UpdateCurStatus()
{
    const auto all = view_ == piecefashionType::fashion ? Fashion() : Pieces();
    maxPage_ = (static_cast<int32_t>(all.size()) + pageNum - 1) / pageNum;
    curPage_ = std::clamp(curPage_, 0, std::max(0, maxPage_ - 1));
    selectDress_ = First(all, [&](const HeroUpDressUpCellVo& vo) { return vo.Did() == curId_; });
    if (!selectDress_ && view_ == piecefashionType::piece && !all.empty())
        selectDress_ = all.front();
    if (selectDress_) {
        selectDress_->isSelect = true;
        curId_ = selectDress_->Did();
    }
    const auto first = all.begin() + curPage_ * pageNum, last = all.begin() + std::min<size_t>((curPage_ + 1) * pageNum, all.size());
    shown_.assign(first, last);
    container->Rows(shown_);
    container->ReloadData();
    txt_page->text = fmt::format("{}/{}", all.empty() ? 0 : curPage_ + 1, maxPage_);
    SetCurSelectInfo();
}

void HeroUpDressUpController::OnPick(int32_t row)
{
    if (row < 0 || row >= std::ssize(shown_))
        return;
    curId_ = shown_[row]->Did();
    UpdateCurStatus();
    TryOn();
}

/// Shows the selected costume on the role, or the role as it is.
void HeroUpDressUpController::TryOn()
{
    const Ptr<Base_dress> row = !selectDress_ ? nullptr : selectDress_->ud ? selectDress_->ud->BaseDress() : selectDress_->bd;
    heroModel->Data(DataPort::user->Role());
    if (row)
        heroModel->SetDress(row);
}

void HeroUpDressUpController::OnClickChangePage(int32_t by)
{
    if (curPage_ + by < 0 || curPage_ + by >= maxPage_)
        return;
    curPage_ += by;
    UpdateCurStatus();
}

void HeroUpDressUpController::OnClickClothesPress()
{
    const auto& worn = DataPort::user->Role()->UserDresses();
    view_ = piecefashionType::fashion;
    curPage_ = 0;
    curId_ = worn.empty() ? 0 : worn.front()->did;
    UpdateCurStatus();
    TryOn();
}

void HeroUpDressUpController::OnClickClothesPiece()
{
    view_ = piecefashionType::piece;
    curPage_ = curId_ = 0;
    UpdateCurStatus();
    TryOn();
    if (shown_.empty())
        TipPort::ViewSys(Say(1516));
}

// The detail area

void HeroUpDressUpController::ShowButtons(std::initializer_list<Ref<Button>> shown)
{
    for (const Ref<Button>& button : { btn_undress, btn_dress, btn_Deblocking, btn_Buy, btn_Resolve })
        button->Shown(std::ranges::find(shown, button) != shown.end());
    obj_price->Shown(btn_Buy->Shown());
}

void HeroUpDressUpController::SetCurSelectInfo()
{
    CancelLater("updataTime");
    showtime_ = -1;
    obj_info->Shown(bool(selectDress_));
    obj_none->Shown(!selectDress_);
    if (!selectDress_)
        return ShowButtons({});
    const auto shown = New<CommonCellData>(selectDress_->ud ? Any(selectDress_->ud)
            : selectDress_->bd                              ? Any(selectDress_->bd)
                                                            : Any(selectDress_->udp));
    shown->hideNum = true;
    cell_dress->Data(shown);
    PropertyPanel->Shown(!selectDress_->udp);
    if (selectDress_->ud)
        ShowOwned(*selectDress_->ud);
    else if (selectDress_->bd)
        ShowMissing(*selectDress_->bd);
    else
        ShowPieces(*selectDress_->udp);
}

void HeroUpDressUpController::ShowCostume(const Base_dress& row)
{
    txt_name->text = Func::ColorQuality(row.name, row.quality);
    txt_info->text = row.info;
    txt_road->text = Say(1517, { row.info3 });
    txt_number->text = row.gain_merge == -1
        ? ""
        : Say(1519, { std::to_string(DataPort::dress->GetDressPieces(row.head)), std::to_string(row.gain_merge) });
    PropertyPanel->SetData(row);
}

void HeroUpDressUpController::ShowOwned(const User_dress& dress)
{
    const auto row = dress.BaseDress();
    ShowCostume(*row);
    ShowButtons({ dress.isequip ? btn_undress : btn_dress });
    txt_have_time->text = Say(1518);
    if (row->expirydays == -1)
        return;
    showtime_ = dress.validtime;
    Repeat(0, 1, "updataTime");
    updataTime();
}

void HeroUpDressUpController::ShowMissing(const Base_dress& row)
{
    ShowCostume(row);
    txt_have_time->text = row.expirydays == -1 ? Say(1518) : Say(1522, { std::to_string(row.expirydays) });
    const bool isForSale = row.gain_buy != "-1";
    txt_price->text = isForSale ? std::string(values::Entry(row.gain_buy, 1, ':')) : "";
    // Enough pieces are worth more than a price.
    if (isForSale && DataPort::dress->IsReadyToMerge(row))
        ShowButtons({ btn_Buy, btn_Deblocking });
    else
        ShowButtons({ isForSale ? btn_Buy : btn_Deblocking });
}

void HeroUpDressUpController::ShowPieces(const User_dress_pieces& pieces)
{
    const auto row = DataPort::dress->ListBaseDress.Find(pieces.did);
    const std::string name = row->name.substr(0, row->name.find("·"));
    const std::string held = std::to_string(DataPort::dress->GetDressPieces(row->head));
    txt_name->text = Func::ColorQuality(name, row->quality);
    txt_info->text = row->info2;
    txt_road->text = Say(1520, { name, std::to_string(row->resolve_pieces) });
    txt_have_time->text = Say(1521, { held });
    txt_number->text = "";
    ShowButtons({ btn_Resolve });
}

void HeroUpDressUpController::updataTime()
{
    const int32_t left = showtime_ - Singleton::Instance()->curServerTime();
    txt_have_time->text = left >= 0 ? Say(1529, { Func::dateFormatDay(left) }) : Say(1530);
    if (left < 0)
        CancelLater("updataTime");
}
