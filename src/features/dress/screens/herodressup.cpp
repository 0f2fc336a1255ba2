#include "features/dress/screens/herodressup.h"

#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/dress/rules.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/dress/screens/fashioncell.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/countdown.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/mainscreen/maintop.h"

DESCRIBE(HeroUpDressUpController, tab, container, obj_info, obj_none, obj_BuyFashion, cell_dress, pages, DrawPage, txt_name, txt_info,
    txt_road, txt_have_time, timeLeft, txt_number, PropertyPanel, btn_undress, btn_dress, btnAlone, btnNothing, btn_Deblocking, btn_Buy,
    btn_Resolve, fashionContent, UpdateCurStatus, TryOn, OnTab, OnClickEquipBuron, OnClickNoEquipBuron, OnClickDressUp, OnClickUnDressUp,
    OnClickBuy, OnClickDeblocking, OnClickCloseObj, OnClickResolve_pieces, OnClickCollection, OnClickFitting)

using M::Language;

namespace {

enum Text : int32_t {
    Bought = 17,
    TooFewPearls = 345,
    PutOn = 353,
    NoPieces = 1516,
    HowToGet,
    ForEver,
    PiecesOfNeeded,
    Resolving,
    PiecesHeld,
    ForDays,
    OwnedForGood,
    NoWay,
    TooFewChips,
    Made,
    TakenOff,
    Resolved,
    Left,
    Ended,
    FromVip = 1543
};

/// The value of `curId` after the selected pieces were turned into chips. Nothing is selected then; otherwise a second press of the button
/// would use the next pieces.
constexpr int32_t gone = -1;

Ref<HeroUpDressUpController> page;

/// The plus beside the number of chips in the title bar opens the list of pieces, which can be turned into chips.
const bool chips = MainTop::OnAdd(18, [] { // 18: the currency "chip"
    if (page)
        page->ShowPieces();
});

}

Ref<HeroUpDressUpController> HeroUpDressUpController::Instance() { return page; }

void HeroUpDressUpController::OnCreate()
{
    page = *this;
    for (int32_t i = 0; i < pages->num; ++i) {
        const auto cell = listDressCell.emplace_back(templates.Make<HeroUpDressUpCell>("HeroUpDressUpCell", *container));
        cell->OnClickCell = [self = Ref<HeroUpDressUpController>(*this)](const Ptr<HeroUpDressUpCellVo>& vo) { self->OnClickCellFunc(vo); };
    }
}

void HeroUpDressUpController::OnEnable()
{
    DataPort::dress->onValueChanged.Add(*this, &HeroUpDressUpController::UpdateCurStatus);
    DataPort::user->OnValueChanged.Add(*this, &HeroUpDressUpController::OnUserChanged);
}

/// Updates the page when the VIP level has changed, since some costumes are only for sale from a certain level on.
void HeroUpDressUpController::OnUserChanged()
{
    if (vip_ != DataPort::user->data->vip)
        UpdateCurStatus();
}

/// Ends the trying on when the page is hidden, and lets the server remove expired costumes.
void HeroUpDressUpController::OnDisable()
{
    DataPort::dress->onValueChanged.Remove(*this, &HeroUpDressUpController::UpdateCurStatus);
    DataPort::user->OnValueChanged.Remove(*this, &HeroUpDressUpController::OnUserChanged);
    if (object->IsEnding())
        return DelectDress();
    OnClickCloseObj();
    Try(nullptr);
    selectDress = nullptr;
    isFirstPage_ = true;
    _piecefashionType = piecefashionType::fashion;
    tab->Chosen(0);
    DelectDress();
}

void HeroUpDressUpController::Try(const Ptr<Base_dress>& row) const
{
    const auto window = UIViewManager::FindPanel("HeroUpgradeMainRole");
    const auto figures = window ? window->object->FindAll<HeroModel>() : std::vector<Ref<HeroModel>>();
    if (figures.empty())
        return;
    if (row)
        figures.front()->SetDress(row);
    else
        figures.front()->Data(DataPort::pet->GetRoleMain());
}

// ---- The list of costumes or pieces ----

/// Updates the page for the current main role, and selects the first costume that it wears.
void HeroUpDressUpController::UpdateUI()
{
    OnClickCloseObj();
    const auto worn = wardrobe::Worn();
    if (_piecefashionType == piecefashionType::fashion)
        curId = worn.empty() ? 0 : worn.front()->did;
    UpdateCurStatus();
}

void HeroUpDressUpController::OnTab(int32_t index)
{
    _piecefashionType = index == 0 ? piecefashionType::fashion : piecefashionType::piece;
    isFirstPage_ = true;
    curId = 0;
    isTrying = false;
    UpdateUI();
}

void HeroUpDressUpController::ShowPieces()
{
    OnClickCloseObj();
    tab->OnSwitchTab(1);
}

void HeroUpDressUpController::UpdateCurStatus()
{
    vip_ = DataPort::user->data->vip;
    const bool isPieces = _piecefashionType == piecefashionType::piece;
    const auto entries = isPieces ? wardrobe::Pieces() : wardrobe::Costumes();
    const auto chosen = std::ranges::find(entries, curId, &HeroUpDressUpCellVo::Did);
    const bool isFirst = isPieces && curId == 0 && !entries.empty();
    selectDress = chosen != entries.end() ? *chosen : isFirst ? entries.front() : nullptr;
    curId = selectDress ? selectDress->Did() : isPieces ? gone : 0;
    if (selectDress) {
        selectDress->isSelect = true;
        selectDress->isTried = isTrying && (selectDress->bd || (selectDress->ud && !selectDress->ud->isequip));
    }
    pages->setData(entries, std::exchange(isFirstPage_, false));
    SetCurSelectInfo();
    if (isPieces && entries.empty())
        TipPort::ViewSys(Language::DebugGet(NoPieces), /*isWait=*/true);
    CancelLater("TryOn");
    Later(0, "TryOn"); // in the next frame, because the window around this page may reset the figure in this one
}

/// Shows the selected costume on the figure if the player is trying it on.
void HeroUpDressUpController::TryOn()
{
    Try(!selectDress || !selectDress->isTried ? nullptr : selectDress->bd ? selectDress->bd : selectDress->ud->BaseDress());
}

void HeroUpDressUpController::DrawPage()
{
    const wardrobe::Entries entries = pages->Page<Ptr<HeroUpDressUpCellVo>>();
    for (size_t i = 0; i < listDressCell.size(); ++i)
        listDressCell[i]->Data(i < entries.size() ? entries[i] : nullptr);
}

/// Selects an entry. If it is a costume, the figure tries it on.
void HeroUpDressUpController::OnClickCellFunc(const Ptr<HeroUpDressUpCellVo>& vo)
{
    curId = vo->Did();
    isTrying = true;
    UpdateCurStatus();
}

// ---- The selected entry ----

/// Shows the selected entry, and the buttons for what can be done with it.
void HeroUpDressUpController::SetCurSelectInfo()
{
    for (const auto& button : { btn_undress, btn_dress, btnAlone, btnNothing, btn_Deblocking, btn_Buy, btn_Resolve })
        button->Shown(false);
    obj_info->Shown(bool(selectDress));
    obj_none->Shown(!selectDress && _piecefashionType == piecefashionType::fashion);
    if (!selectDress)
        return;
    timeLeft->Enabled(false);
    if (selectDress->ud)
        ShowOwn(*selectDress->ud);
    else if (selectDress->bd)
        ShowOther(*selectDress->bd);
    else
        ShowPiece(*selectDress->udp);
}

/// Shows the name, the attributes and the pieces of a costume, whether the player has it or not.
void HeroUpDressUpController::ShowCostume(const Base_dress& row)
{
    txt_name->text = Func::ColorQuality(row.name, row.quality);
    txt_info->text = row.info;
    txt_road->text = Language::DebugGet(HowToGet, { row.info3 });
    txt_number->text
        = row.gain_merge == -1 ? "" : Language::DebugGet(PiecesOfNeeded, { DataPort::dress->GetDressPieces(row.head), row.gain_merge });
    PropertyPanel->Shown(true);
    PropertyPanel->SetData(row);
}

/// Shows one of the player's costumes: how long it lasts, and the buttons to put it on or to take it off.
void HeroUpDressUpController::ShowOwn(const User_dress& dress)
{
    const auto row = dress.BaseDress();
    const auto shown = New<CommonCellData>(selectDress->ud);
    shown->hideNum = true;
    cell_dress->Data(shown);
    ShowCostume(*row);
    btn_undress->Shown(dress.isequip);
    btn_dress->Shown(!dress.isequip && !wardrobe::HasEnded(dress));
    const bool wearsMore = wardrobe::Worn().size() > (dress.isequip ? 1 : 0);
    btnAlone->Shown(btn_dress->Shown() && wearsMore);
    btnNothing->Shown(dress.isequip && wearsMore);
    if (row->IsForGood()) {
        txt_have_time->text = Language::DebugGet(ForEver);
    } else if (dress.validtime == -1 || wardrobe::HasEnded(dress)) {
        txt_have_time->text = dress.validtime == -1 ? "" : Language::DebugGet(Ended);
    } else {
        timeLeft->Enabled(true);
        timeLeft->pattern = Language::DebugGet(Left);
        timeLeft->Until(dress.validtime);
    }
}

/// Shows a costume that the player doesn't have, with its price and the button that unlocks it.
void HeroUpDressUpController::ShowOther(const Base_dress& row)
{
    const auto shown = New<CommonCellData>(selectDress->bd);
    shown->hideNum = true;
    cell_dress->Data(shown);
    ShowCostume(row);
    txt_have_time->text = row.IsForGood() ? Language::DebugGet(ForEver) : Language::DebugGet(ForDays, { row.expirydays });
    const int32_t price = wardrobe::PriceOf(row);
    const bool isAllowed = DataPort::user->Has("vip") >= row.vip;
    btn_Buy->Shown(price != -1);
    btn_Buy->icon = isAllowed ? "money/spar" : "";
    btn_Buy->text = isAllowed ? std::to_string(price) : Language::DebugGet(FromVip, { row.vip });
    // also shown beside a price if the player has enough pieces to make the costume
    btn_Deblocking->Shown(price == -1 || DataPort::dress->IsReadyToMerge(row));
}

/// Shows the pieces of a costume, and how many chips the player can get for them.
void HeroUpDressUpController::ShowPiece(const User_dress_pieces& pieces)
{
    const auto row = DataPort::dress->ListBaseDress.Find(pieces.did);
    const auto chip = pieces.GetDressChip();
    cell_dress->Data(New<CommonCellData>(selectDress->udp));
    txt_name->text = Func::ColorQuality(chip->name, chip->quality);
    txt_info->text = chip->info;
    txt_road->text = Language::DebugGet(Resolving, { chip->name, row->resolve_pieces });
    txt_have_time->text = Language::DebugGet(PiecesHeld, { pieces.num });
    txt_number->text = "";
    PropertyPanel->Shown(false);
    btn_Resolve->Shown(true);
}

// ---- Requests ----

void HeroUpDressUpController::Ask(const char* request, int32_t text, std::function<void(const json::object&)> done)
{
    if (!selectDress)
        return;
    Request(request, { { "did", selectDress->Did() } })
        .Send(*this, [text, done = std::move(done)](HeroUpDressUpController& self, const json::object& reply) {
            if (done)
                done(reply);
            self.UpdateCurStatus();
            TipPort::ViewSys(Language::DebugGet(text));
        });
}

/// Calculates the heroes' attributes again, because costumes change them.
void HeroUpDressUpController::RefreshHeroes()
{
    DataPort::pet->AddKeyWord("dress");
    DataPort::pet->UpdateRolePet(DataPort::pet->UpdateKeyWord);
    DataPort::pet->KeyWordClear();
    DataPort::redMessage->UpdateMessageByName("hero");
}

/// Puts the costume on. The reply contains all costumes that are worn afterwards.
void HeroUpDressUpController::OnClickEquipBuron()
{
    Ask("Dress.equip", PutOn, [](const json::object&) { RefreshHeroes(); });
}

/// Takes the selected costume off.
void HeroUpDressUpController::OnClickNoEquipBuron()
{
    Ask("Dress.drop", TakenOff, [self = Ref<HeroUpDressUpController>(*this)](const json::object&) {
        RefreshHeroes();
        self->isTrying = false;
    });
}

void HeroUpDressUpController::OnClickDressUp()
{
    if (selectDress && selectDress->ud)
        WearLook(selectDress->ud->did);
}

void HeroUpDressUpController::OnClickUnDressUp() { WearLook(""); } // takes all costumes off

/// Saves a look. `costumes` contains the ids of the costumes, or an empty text to take all of them off.
void HeroUpDressUpController::WearLook(json::value costumes)
{
    Request("Dress.EquipDressAndRide", { { "did", std::move(costumes) } }).Send(*this, [](HeroUpDressUpController& page) {
        RefreshHeroes();
        page.isTrying = false;
        page.UpdateUI();
    });
}

/// Buys the selected costume for pearls.
void HeroUpDressUpController::OnClickBuy()
{
    const auto row = selectDress ? selectDress->bd : nullptr;
    if (!row)
        return;
    if (DataPort::dress->IsOwnedForGood(*row))
        return TipPort::ViewSys(Language::DebugGet(OwnedForGood));
    if (DataPort::user->Has("vip") < row->vip) {
        MainController::OpenUI("VIP");
        return;
    }
    if (DataPort::user->data->spar < wardrobe::PriceOf(*row))
        return TipPort::ViewSys(Language::DebugGet(TooFewPearls));
    Ask("Dress.buy", Bought);
}

/// Unlocks the chosen costume, with its pieces or with chips.
void HeroUpDressUpController::OnClickDeblocking()
{
    const auto row = selectDress ? selectDress->bd : nullptr;
    if (!row)
        return;
    switch (wardrobe::HowToUnlock(*row)) {
    case wardrobe::Unlock::Merge: return Ask("Dress.merge", Made);
    case wardrobe::Unlock::Exchange: return OnClickExchange();
    case wardrobe::Unlock::TooFewChips: return TipPort::ViewSys(Language::DebugGet(TooFewChips));
    case wardrobe::Unlock::NoWay: return TipPort::ViewSys(Language::DebugGet(NoWay));
    case wardrobe::Unlock::Owned: return TipPort::ViewSys(Language::DebugGet(OwnedForGood));
    }
}

/// Opens the list of costumes that are sold for chips.
void HeroUpDressUpController::OnClickExchange()
{
    obj_BuyFashion->Shown(true);
    fashionContent->Rows(wardrobe::Exchangeable());
}

void HeroUpDressUpController::OnClickCloseObj() { obj_BuyFashion->Shown(false); }

/// Turns the selected pieces into chips.
void HeroUpDressUpController::OnClickResolve_pieces()
{
    Ask("Dress.resolve_pieces", Resolved, [](const json::object& reply) { TipPort::ShowAwards(reply); });
}

void HeroUpDressUpController::DelectDress()
{
    std::vector<std::string> ended;
    for (const auto& dress : wardrobe::Ended())
        ended.push_back(std::to_string(dress->did));
    if (ended.empty())
        return;
    SocketController::api(
        "Dress.delete", { { "did", values::Join(ended) } },
        [](const json::object& reply) {
            for (const std::string& id : values::Split(values::TextForm(reply.at("did"))))
                DataPort::dress->DelectDress(values::ParseInt(id));
            if (page && page->Shown())
                page->UpdateCurStatus();
        },
        {}, Curtain::Hide);
}

/// With an argument, "DressUp" opens the fitting room itself instead of this page.
void HeroUpDressUpController::OnClickFitting() { MainController::OpenUI("DressUp", { .data = true }); }
void HeroUpDressUpController::OnClickCollection() { MainController::OpenUI("CollectionAttribute", { .data = 0 }); }

// ---- Cells ----

void HeroUpDressUpCell::OnCreate()
{
    cell->onPointerClick = [self = Ref<HeroUpDressUpCell>(*this)](auto) {
        if (self->data && self->OnClickCell)
            self->OnClickCell(self->data);
    };
}

void HeroUpDressUpCell::UpdateUINull()
{
    cell->Data(nullptr);
    cell->setGrey(/*isGrey=*/false);
    for (const auto& mark : { obj_select, obj_new, img_tip_try, img_tip_clear, img_lock, img_tip_equip })
        mark->Shown(false);
}

void HeroUpDressUpCell::UpdateUI()
{
    UpdateUINull();
    const auto shown = New<CommonCellData>(data->ud ? Any(data->ud) : data->bd ? Any(data->bd) : Any(data->udp));
    shown->hideNum = !data->udp;
    cell->Data(shown);
    obj_select->Shown(data->isSelect);
    if (data->ud)
        ShowOwn();
    else if (data->bd)
        ShowOther();
}

void HeroUpDressUpCell::ShowOwn()
{
    img_tip_equip->Shown(data->ud->isequip);
    img_tip_try->Shown(data->isTried);
    obj_new->Shown(data->ud->isshow);
    obj_new->grey = false;
    cell->setGrey(wardrobe::HasEnded(*data->ud), /*isBorderGrey=*/true);
}

/// Shows a costume that the player doesn't have. It is grey, unless it can be made from pieces now.
void HeroUpDressUpCell::ShowOther()
{
    const bool isOwned = DataPort::dress->IsOwnedForGood(*data->bd), isReady = !isOwned && DataPort::dress->IsReadyToMerge(*data->bd);
    img_lock->Shown(true);
    obj_new->Shown(data->bd->isopen == 1);
    obj_new->grey = !isReady;
    img_tip_clear->Shown(isReady);
    img_tip_try->Shown(data->isTried && !isReady);
    cell->setGrey(!isReady, /*isBorderGrey=*/true);
}

void HeroUpDressUpPropertyPanel::SetData(const Base_dress& row)
{
    enum Text : int32_t { Title = 1550, Skill = 1552 };
    txt_name->text = Language::DebugGet(Title);
    const std::vector<std::string> lines = DressRules::LinesOf(row);
    for (size_t i = 0; i < txt_array_property.size(); ++i) {
        txt_array_property[i]->Shown(i < lines.size());
        txt_array_property[i]->text = i < lines.size() ? lines[i] : "";
    }
    txt_skill_info->Shown(!row.skill_info.empty());
    txt_skill_info->text = row.skill_info.empty() ? "" : Language::DebugGet(Skill) + row.skill_info;
}
DESCRIBE(HeroUpDressUpCell, cell, obj_select, obj_new, img_tip_try, img_tip_clear, img_lock, img_tip_equip)
DESCRIBE(HeroUpDressUpPropertyPanel, txt_name, txt_skill_info, txt_array_property)
