#include "ui/common/getway/getwayto.h"

#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/missions/rows.h"
#include "data/texts/language.h"
#include "data/things/commoncelldata.h"
#include "data/unlocks/openfunc.h"
#include "game/uiviewname.h"
#include "platform/ui/above.h"
#include "platform/ui/templates.h"
#include "platform/words.h"
#include "ui/common/getway/getwaystage.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <fmt/format.h>

using GetWayToName::GetWayToVo;
using GetWayToName::GoToType;
using Ways = GetWayToName::GetWayPortV2::Ways;

DESCRIBE(GetWayCellTo, txtName, lockObj, btnJump, btnRecharge, onClickTo, onClickToRecharge)
DESCRIBE(GetWayCellToCopy, txtName, arrow, onClickShowHide)
DESCRIBE(GetWayTo, list, txtNone)
DESCRIBE(GetWayToView, ways, OnClickClose)

namespace {

constexpr int32_t rechargeIsOpen = 19071, vipName = 390;
constexpr float rowHeight = 58, mostRows = 6.4f; // a row that is cut off shows that there are more

Ref<GetWayTo> live; // the list beside a tip; GetWayToView has a list of its own

/// Returns one row for all places of a kind, or null for kinds that the list leaves out.
Ptr<GetWayToVo> RowOf(GoToType kind, const std::vector<Ptr<GetWayToVo>>& places)
{
    if (kind == GoToType::CardHero || kind == GoToType::CardEquip || kind == GoToType::Monster || kind == GoToType::GuildFight)
        return nullptr;
    const auto row = places.empty() ? New<GetWayToVo>(kind) : New<GetWayToVo>(*places.front());
    for (const auto& place : places)
        if (kind == GoToType::Vip)
            row->vipLvs.push_back(place->vipLv);
    if (kind == GoToType::Vip)
        row->name = M::Language::DebugGet(vipName); // the table has no row for this kind
    if (row->IsStage()) {
        row->copyList = StagesOf(places);
        row->isOpenList = false;
        row->name = row->baseData ? row->baseData->name : "";
    }
    return row;
}

/// Returns the places where a thing can be got. For heroes and equipment, this includes the places of their fragments.
Ways WaysOf(const std::string& key)
{
    const Ways* own = DataPort::getWay->GetData(key);
    Ways all = own ? *own : Ways();
    const Ways* others = key.starts_with("pf_") ? DataPort::getWay->GetData("p_" + key.substr(3))
        : key.starts_with("e_")                 ? DataPort::getWay->GetData("ef_" + key.substr(2))
                                                : nullptr;
    if (others)
        for (const auto& [kind, places] : *others) {
            auto& mine = all[kind];
            if (mine.empty() || kind == GoToType::Vip) // the thing's own places have priority; Vip lists the levels of both
                mine.insert(mine.end(), places.begin(), places.end());
        }
    return all;
}

}

// ---- Rows ----

void GetWayCellTo::UpdateUI()
{
    const bool isOpen = data->viewName().empty() || OpenFunc::IsOpen(data->viewName());
    txtName->text = data->Name();
    txtName->alpha = isOpen ? 1 : 0.55f;
    lockObj->Shown(!isOpen);
    btnJump->Shown(isOpen);
    btnRecharge->Shown(data->gotoType == GoToType::Vip);
}

void GetWayCellTo::onClickTo()
{
    if (!data->viewName().empty() && !OpenFunc::IsOpen(data->viewName(), {}, /*isOpenTip=*/true))
        return;
    DataPort::getWay->ToSys(data);
    TellGuide();
}

/// Tells the guide, which may be waiting for that, that the player has gone to a place of this kind.
void GetWayCellTo::TellGuide() { WeakTip::onClickBtnNext(object, fmt::format("GetWayTo{}", enumWords<GoToType>[size_t(data->gotoType)])); }

void GetWayCellTo::onClickToRecharge()
{
    if (UIViewManager::FindPanel(UIViewName::CHARGE))
        return TipPort::ViewSys(M::Language::DebugGet(rechargeIsOpen));
    MainController::OpenUI(UIViewName::CHARGE);
    TellGuide();
}

void GetWayCellToCopy::UpdateUI()
{
    txtName->text = data->Name();
    arrow->turn = data->isOpenList ? 90 : 0;
}

void GetWayCellToCopy::onClickShowHide()
{
    data->isOpenList = !data->isOpenList;
    if (const auto list = Above<GetWayTo>(*this))
        list->reload();
}

// ---- The list ----

/// Selects the template for each row: a place, a stage, or the title of a group of stages.
void GetWayTo::OnCreate()
{
    list->cellFor = [](const Any& row) -> std::string {
        const Ptr<GetWayToVo> place = row.Record<GetWayToVo>();
        return !place->IsStage() ? "GetWayCellTo" : place->copyList.empty() ? "GetWayCellToCopyBtn" : "GetWayCellToCopy";
    };
}

void GetWayTo::Show(Ref<GameObject> parent, Any award, bool tipitemOpen)
{
    if (live)
        return ShowHide(/*isShow=*/true);
    live = templates.Make<GetWayTo>("GetWayList", *parent->transform);
    live->setData(award, tipitemOpen);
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
    const bool isHeroPiece = text && text->starts_with("pf_");
    const Any whole = text && text->find(':') == text->npos ? Any(*text + ":0") : award;
    const std::string key = isHeroPiece ? text->substr(0, text->find(':')) : CommonCellData(whole).award;
    places_.clear();
    for (const auto& [kind, places] : WaysOf(key))
        if (const auto row = RowOf(kind, places))
            places_.push_back(row);
    std::ranges::stable_sort(places_, {}, [](const auto& place) { return place->baseData ? place->baseData->id : INT32_MAX; });
    const auto stages = std::ranges::find_if(places_, [](const auto& place) { return !place->copyList.empty(); });
    if (tipitemOpen && stages != places_.end())
        (*stages)->isOpenList = true;
    reload();
}

void GetWayTo::reload()
{
    std::vector<Any> rows;
    for (const auto& place : places_) {
        rows.emplace_back(place);
        if (place->isOpenList)
            rows.insert(rows.end(), place->copyList.begin(), place->copyList.end());
    }
    list->h = rowHeight * std::min<float>(rows.size(), mostRows);
    list->Rows(std::move(rows));
    txtNone->Shown(places_.empty());
}

void GetWayToView::OnBeforeShow()
{
    UIViewController::OnBeforeShow();
    ways->setData(GetPinelineData(), /*tipitemOpen=*/false);
}

void GetWayToView::OnClickClose() { UIViewSwitcher::SetState(object->name, ViewState::Hide); }
