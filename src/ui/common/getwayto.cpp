/*
 * Turns an award into a list of the places where it can be got, and lets the player go to one. The
 * award gives a key, WaysOf gathers the places filed under that key, RowOf condenses them to one
 * row for each kind, and reload flattens these rows, with the stages of opened groups, into the
 * list. Whether a place is open is asked anew each time a cell is drawn or clicked. Cells and
 * static methods reach the list through the instance that OnCreate stored last.
 */
#include "getwayto.h"

#include "core/theworld.h"
#include "data/ports/copy.h"
#include "data/ports/copycampaign.h"
#include "data/ports/copyswordsman.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "data/tables/dungeons.h"
#include "data/tables/language.h"
#include "data/tables/missions.h"
#include "platform/ui/templates.h"
#include "tipport.h"
#include "ui/framework/commoncelldata.h"
#include "ui/framework/maincontroller.h"
#include "ui/framework/openfunc.h"
#include "ui/framework/uiviewname.h"
#include "ui/framework/uiviewswitcher.h"

using GetWayToName::GetWayToVo;
using GetWayToName::GoToType;
using Ways = GetWayToName::GetWayPortV2::Ways;

DESCRIBE(GetWayCellTo, txtName, lockObj, btnJump, btnRecharge, onClickTo, onClickToRecharge)
DESCRIBE(GetWayCellToCopy, txtName, arrow, onClickShowHide)
DESCRIBE(GetWayTo, list, txtNone)
DESCRIBE(GetWayToView, ways, OnClickClose)

namespace {

constexpr int32_t eliteFunction = 461, sideStories = 10301, campaign = 10101;
constexpr int32_t stageClosed = 7014, rechargeIsOpen = 19071, vipName = 390;
constexpr float rowHeight = 58, mostRows = 6.4f; // the cut row says that there are more

Ref<GetWayTo> live;
const bool isFresh = OnFreshStart([] { live = nullptr; });

// Gives 0 while there is no user data, so stages with an opening level of 1 or more then count as
// closed in OrderOf.
int32_t LevelOfPlayer() { return DataPort::user && DataPort::user->data ? DataPort::user->data->lv : 0; }

bool IsElite(const GetWayToVo& place) { return place.gotoType == GoToType::Copy && place.copyType == Base_copy::TYPE_ELITE; }

/// Whether the player has been let in there.
bool HasStage(const GetWayToVo& place)
{
    // Call this for stages, as the default branch treats every other kind as a campaign stage.
    // Each kind needs its function unlocked as well as the stage itself; ordinary copies need no
    // function unless they are elite.
    switch (place.gotoType) {
    case GoToType::Copy: return (!IsElite(place) || OpenFunc::IsOpen(eliteFunction)) && DataPort::copy->isOpenCopyID(place.copyID);
    case GoToType::CopySword: return OpenFunc::IsOpen(sideStories) && DataPort::copySwordsman->isOpenCopyID(place.copyID);
    default: return OpenFunc::IsOpen(campaign) && DataPort::copyCampaign->isOpenCopyID(place.copyID);
    }
}

/// The furthest first; those that are still closed stay in their order behind them.
std::array<int32_t, 4> OrderOf(const GetWayToVo& place)
{
    // Arrays compare from left to right, so the leading 1 puts open stages before closed ones,
    // which are all zeros. With the greatest first, { 1, 3, 2, 5 } comes before { 1, 3, 1, 9 },
    // and both before { 0, 0, 0, 0 }.
    const auto order = [&](int32_t openLv, int32_t first, int32_t second, int32_t third) {
        return HasStage(place) && LevelOfPlayer() >= openLv ? std::array { 1, first, second, third } : std::array<int32_t, 4>();
    };
    if (const auto& row = place.basSword)
        return order(row->openLv, row->chapter, row->stage, row->pass);
    if (const auto& row = place.basCampaign)
        return order(row->openLv, row->chapter, row->pass, row->type);
    // A copy without a row in the table sorts like a closed one.
    const Ptr<Base_copy> row = DataPort::copy->GetBaseByID(place.copyID);
    return row ? order(row->openLv, row->part, row->pass, row->type) : std::array<int32_t, 4>();
}

std::string NameOfStage(const GetWayToVo& place)
{
    const auto text = [](int32_t id) { return M::Language::DebugGet(id); };
    if (place.basSword)
        return fmt::format("{} {}-{}", place.basSword->conditionInfo, place.basSword->stage, place.basSword->pass);
    if (place.basCampaign)
        return fmt::format("{} {}{}", place.basCampaign->name, place.basCampaign->pass, text(place.basCampaign->type == 0 ? 7056 : 7057));
    return text(place.copyType == Base_copy::TYPE_MAIN ? 7054 : 7055) + place.Name();
}

/// Each stage once, also when the tables were filed twice.
std::vector<Ptr<GetWayToVo>> StagesOf(const std::vector<Ptr<GetWayToVo>>& places)
{
    std::vector<Ptr<GetWayToVo>> stages;
    for (const auto& place : places)
        if (std::ranges::find(stages, place->copyID, [](const auto& each) { return each->copyID; }) == stages.end())
            stages.push_back(place);
    // The sort must be stable, because all closed stages compare as equal and would otherwise lose
    // their order.
    std::ranges::stable_sort(stages, std::greater(), [](const auto& place) { return OrderOf(*place); });
    return stages;
}

/// One row for all places of a kind, or none.
Ptr<GetWayToVo> RowOf(GoToType kind, const std::vector<Ptr<GetWayToVo>>& places)
{
    // These kinds get no row; setData skips the null.
    if (kind == GoToType::CardHero || kind == GoToType::CardEquip || kind == GoToType::Monster || kind == GoToType::GuildFight)
        return nullptr;
    // Works on a copy of the first place, because the name, the stages and the open state set
    // below belong to this list and not to the shared record.
    const auto row = places.empty() ? New<GetWayToVo>(kind) : New<GetWayToVo>(*places.front());
    for (const auto& place : places)
        if (kind == GoToType::Vip)
            row->vipLvs.push_back(place->vipLv);
    if (kind == GoToType::Vip)
        row->name = M::Language::DebugGet(vipName); // no row of the table names it
    if (row->IsStage()) {
        row->copyList = StagesOf(places);
        row->isOpenList = false;
        row->name = row->baseData ? row->baseData->name : "";
    }
    return row;
}

/// A hero can be got whole or in pieces: both count.
Ways WaysOf(const std::string& key)
{
    const Ways* own = DataPort::getWay->GetData(key);
    // Copied too, so that merging leaves the ways kept by DataPort as they are.
    Ways all = own ? *own : Ways();
    // For the pieces "pf_12" this also looks up the whole hero, "p_12".
    const Ways* whole = key.starts_with("pf_") ? DataPort::getWay->GetData("p_" + key.substr(3)) : nullptr;
    if (whole)
        for (const auto& [kind, places] : *whole) {
            auto& mine = all[kind];
            // Where both keys have places of a kind, those of the pieces win. VIP is the
            // exception: its levels are joined, so that the row names those of both.
            if (mine.empty() || kind == GoToType::Vip)
                mine.insert(mine.end(), places.begin(), places.end());
        }
    return all;
}

}

// ---- Rows ----

bool GetWayCellTo::IsOpen() const
{
    // A place that isn't a stage and names no view has nothing to unlock, so it counts as open.
    return data->IsStage() ? HasStage(*data) : data->viewName().empty() || OpenFunc::IsOpen(data->viewName());
}

void GetWayCellTo::UpdateUI()
{
    txtName->text = data->IsStage() ? NameOfStage(*data) : data->Name();
    txtName->alpha = IsOpen() ? 1 : 0.55f;
    lockObj->Shown(!IsOpen());
    btnJump->Shown(IsOpen());
    btnRecharge->Shown(data->gotoType == GoToType::Vip);
}

void GetWayCellTo::onClickTo()
{
    if (IsOpen())
        DataPort::getWay->ToSys(data);
    else if (data->IsStage())
        TipPort::ViewSys(M::Language::DebugGet(stageClosed));
    else
        OpenFunc::IsOpen(data->viewName(), {}, true);
}

/// Levels of VIP come with what a player recharges.
void GetWayCellTo::onClickToRecharge()
{
    if (UIViewManager::FindPanel(UIViewName::CHARGE))
        TipPort::ViewSys(M::Language::DebugGet(rechargeIsOpen));
    else
        MainController::OpenUI(UIViewName::CHARGE);
}

void GetWayCellToCopy::UpdateUI()
{
    // The number includes stages that are still closed.
    txtName->text = fmt::format("{} ({})", data->Name(), data->copyList.size());
    arrow->turn = data->isOpenList ? 90 : 0;
}

void GetWayCellToCopy::onClickShowHide()
{
    // The flag is kept in the row's record, which places_ holds too, so reload finds it there and
    // adds or drops the stages.
    data->isOpenList = !data->isOpenList;
    if (const auto window = GetWayTo::instance())
        window->reload();
}

// ---- The list ----

void GetWayTo::OnCreate()
{
    live = *this;
    list->cellFor = [](const Any& row) -> std::string {
        const Ptr<GetWayToVo> place = row.Record<GetWayToVo>();
        // A record of a stage kind that has stages under it is a group that folds; one without
        // them is drawn as a single stage.
        return !place->IsStage() ? "GetWayCellTo" : place->copyList.empty() ? "GetWayCellStage" : "GetWayCellToCopy";
    };
}

Ref<GetWayTo> GetWayTo::instance() { return live; }

void GetWayTo::Show(Ref<GameObject> parent, Any award, bool tipitemOpen)
{
    // A list that exists is just made visible: parent, award and tipitemOpen are ignored, and it
    // keeps its former content. To show another award, call setData on it or destroy it first.
    if (live)
        return ShowHide(true);
    templates.Make<GetWayTo>("GetWayList", *parent->transform)->setData(award, tipitemOpen);
}

bool GetWayTo::Activ() { return live && live->Shown(); }

void GetWayTo::ShowHide(bool isShow)
{
    if (live)
        live->Shown(isShow);
}

void GetWayTo::DestroyObj()
{
    if (live)
        live->object->Destroy(When::Now);
}

void GetWayTo::setData(const Any& award, bool tipitemOpen)
{
    const std::string* text = award.Value<std::string>();
    // Text such as "p_12:5" gives the key "p_12". Without a colon, find returns npos and the whole
    // text is the key.
    const std::string key = text ? text->substr(0, text->find(':')) : CommonCellData(award).award;
    places_.clear();
    for (const auto& [kind, places] : WaysOf(key))
        if (const auto row = RowOf(kind, places))
            places_.push_back(row);
    // Follows the ids of the table; rows without a table row go to the end.
    std::ranges::stable_sort(places_, {}, [](const auto& place) { return place->baseData ? place->baseData->id : INT32_MAX; });
    const auto stages = std::ranges::find_if(places_, [](const auto& place) { return !place->copyList.empty(); });
    // Opens the first group that has stages and leaves the others folded.
    if (tipitemOpen && stages != places_.end())
        (*stages)->isOpenList = true;
    reload();
}

void GetWayTo::reload()
{
    std::vector<Any> rows;
    // The stages follow directly after their group, so an opened group with three stages takes
    // four rows.
    for (const auto& place : places_) {
        rows.emplace_back(place);
        if (place->isOpenList)
            rows.insert(rows.end(), place->copyList.begin(), place->copyList.end());
    }
    // Three rows make it 174 high; from seven rows on it stays at 58 * 6.4 = 371.2 and the rest
    // has to be scrolled to.
    list->h = rowHeight * std::min<float>(rows.size(), mostRows);
    list->Rows(std::move(rows));
    txtNone->Shown(places_.empty());
}

void GetWayToView::OnBeforeShow()
{
    UIViewController::OnBeforeShow();
    // The window's data is the award. All groups start folded here.
    ways->setData(GetPinelineData(), false);
}

void GetWayToView::OnClickClose() { UIViewSwitcher::SetState(object->name, ViewState::Hide); }
