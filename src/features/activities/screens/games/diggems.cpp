#include "features/activities/screens/games/diggems.h"

#include "data/activities/gamerecords.h"
#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/gems-items/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/activities/model/dig.h"
#include "features/activities/screens/games/digmap.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/challengehub.h"

#include <fmt/format.h>

DESCRIBE(DigGem_cellList, itemList, txtTitle, txtInfo, imgLevel, btn, Choose)
DESCRIBE(DigGems, objMane, objList, objDiging, OnClickBackList, ClickHelp)

using M::Language;

namespace {

Ref<DigGems> running;

/// Missions and guides open the screen by its old name.
const bool renamed = MainController::OnOpening("CopyActiv_dig", [](std::string& viewName, OpenOptions&) {
    viewName = UIViewName::DIGGEMS;
    return true;
});

}

// ---- A level ----

void DigGem_cellList::OnCreate()
{
    DataPort::item->onValueChanged.Add(*this, &DigGem_cellList::Redraw);
    itemList->OnUpdateCommonCell = [this](int32_t, const Ref<CommonCell>& cell) {
        if (data->user) // the entry is paid until the level ends
            return cell->NumText("<sprite name=ui/check>");
        const int64_t held = DataPort::item->GetUserHasNum(cell->Data()->award), needed = cell->Data()->num;
        const std::string text = fmt::format("{}/{}", held, needed);
        cell->NumText(held < needed ? fmt::format("<color=red>{}</color>", text) : text);
    };
}

void DigGem_cellList::Redraw()
{
    if (data)
        UpdateUI();
}

void DigGem_cellList::UpdateUI()
{
    data->Refresh();
    txtTitle->text = data->baseData->name;
    txtInfo->text = data->baseData->info;
    imgLevel->src = fmt::format("activities/dig{}", data->baseData->id);
    itemList->setData(data->baseData->need);
    ShowButton();
}

/// The button is grey if the level can't be entered. An open level can always be entered again; others need a player's level and a payment.
void DigGem_cellList::ShowButton()
{
    const int64_t entries = DigEntries(*data->baseData);
    const bool isOpen = bool(data->user), isReached = DataPort::user->GetUser()->lv >= data->baseData->open_lv;
    btn->grey = !isOpen && (!isReached || entries == 0);
    // The first text contains no number, but that of hosts with versions before 2027-01-02 does.
    btn->text = isOpen ? Language::DebugGet(40012, { entries }) // "Go on"
        : !isReached   ? Language::DebugGet(40001, { data->baseData->open_lv }) // "Opens at level {0}"
        : entries == 0 ? Language::DebugGet(40002) // "Not enough items"
                       : Language::DebugGet(40003, { entries }); // "Dig ({0})"
}

/// Opens the map of this level. If the player hasn't entered the level yet, its entry is paid first.
void DigGem_cellList::Choose()
{
    const auto open = [vo = data] {
        vo->Refresh();
        if (const auto screen = DigGems::instance(); screen && vo->user)
            screen->OpenDigMap(vo);
    };
    if (data->user)
        return open();
    if (DataPort::user->GetUser()->lv < data->baseData->open_lv)
        return TipPort::ViewSys(Language::DebugGet(40001, { data->baseData->open_lv })); // "Opens at level {0}"
    if (DigEntries(*data->baseData) == 0)
        return TipPort::ViewSys(Language::DebugGet(40002)); // "Not enough items"
    Request("ExperienceDig.openTreasure", { { "edid", data->baseData->id } }).Send(*this, [open](DigGem_cellList&) { open(); });
}

// ---- The screen ----

Ref<DigGems> DigGems::instance() { return running; }

void DigGems::OnCreate()
{
    UIViewController::OnCreate();
    running = *this;
    objDiging->Shown(false);
    DataPort::dig->onValueChanged.Add(*this, &DigGems::UpdateUI);
    UpdateUI();
    Request("ExperienceDig.init").Send(*this, &DigGems::UpdateUI);
}

void DigGems::OnStart() { ChallengeHub::Enter(*this); }

/// When the player comes back to this screen, it shows the map that was open before.
void DigGems::OnBeforeShow()
{
    const auto left = GetPinelineData().Record<DigGem_voCellList>();
    if (!left)
        return;
    left->Refresh();
    if (left->user)
        OpenDigMap(left);
}

void DigGems::OnBeforeHide() { objMane->Shown(false); }

void DigGems::UpdateUI()
{
    std::vector<Ptr<DigGem_voCellList>> rows;
    for (const auto& row : DataPort::dig->ListBase())
        rows.push_back(New<DigGem_voCellList>(row));
    objList->Rows(rows);
}

void DigGems::OpenDigMap(const Ptr<DigGem_voCellList>& vo)
{
    objList->Shown(false);
    objDiging->Shown(true);
    objDiging->SetData(vo);
    level_ = vo;
}

void DigGems::OnClickBackList()
{
    objList->Shown(true);
    objDiging->Shown(false);
    level_ = nullptr;
}

void DigGems::ClickHelp() { TipPort::ViewExplain(41); }
