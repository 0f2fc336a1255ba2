#include "features/dungeons/screens/tower/towerranklist.h"

#include "data/base/dataport.h"
#include "data/dungeons/towerport.h"
#include "data/dungeons/towerrecords.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/dungeons/model/rankingplaces.h"
#include "features/dungeons/screens/tower/tiptowerinfo.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/members.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/tippreviewlook.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(TowerRankListCell, mark, player, txt_nobody, txt_layer, txt_award, img_award, OnClickAward)
DESCRIBE(TowerRankListController, tableView, cell_mine, txt_time, txt_boxNum, btn_getBox, OnClickOpenQuestion, OnClickGetBox, UpdateTime)

using M::Language;

TowerRankListCellVo::TowerRankListCellVo(const json::object& row)
{
    values::Read(row, "rank", rank);
    values::Read(row, "max_layer", layer);
    values::Read(row, "fight", fight);
    values::Read(row, "lv", lv);
    values::Read(row, "roleId", roleId);
    values::Read(row, "name", name);
}

TowerRankListCellVo::TowerRankListCellVo(const User_tower& mine)
    : rank(mine.rank)
    , lv(DataPort::user->Lv())
    , fight(mine.fight)
    , layer(mine.max_layer)
    , roleId(DataPort::user->data->roleId)
    , name(DataPort::user->data->name)
{
}

/// Shows a place of the ranking with its award. `btr` is the range of places that get the same award.
void TowerRankListCell::UpdateUI()
{
    const TowerRankListCellVo& place = *Data();
    const auto& bands = DataPort::tower->ListBaseTowerRanking();
    const auto band
        = std::ranges::find_if(bands, [&](const auto& row) { return row->minRank <= place.rank && place.rank <= row->maxRank; });
    btr = band != bands.end() ? *band : bands.empty() || place.rank < 1 ? nullptr : bands.back(); // players without a place get no award
    // places behind the last one with an award are shown as "not ranked"
    mark->Show(bands.empty() || place.rank < bands.back()->minRank ? place.rank : 0);
    const bool isTaken = place.lv >= 0;
    player->Shown(isTaken);
    txt_nobody->Shown(!isTaken);
    if (isTaken)
        player->Show({ .name = place.name, .lv = place.lv, .power = place.fight, .roleId = place.roleId });
    txt_layer->text = place.layer < 0 ? "" : Language::DebugGet(16505, { place.layer }); // "Floor {0}"
    txt_award->text = btr ? fmt::format("x{}", btr->box) : "";
    img_award->src = btr ? "icon/towerranklist/" + btr->boxPic : "";
}

void TowerRankListCell::OnClickAward()
{
    if (!btr)
        return;
    const auto preview = New<RankingCompetitionTipVo>();
    preview->name = Language::DebugGet(16510); // "What is inside"
    preview->sprite = img_award->src;
    preview->award = btr->show;
    preview->isShowNum = false;
    TipPort::ShowPreviewLook(preview);
}

void TowerRankListController::OnStart()
{
    txt_time->text = "";
    Repeat(1, 1, "UpdateTime");
}

void TowerRankListController::OnAfterShow()
{
    isClosing = false;
    Ask();
}

void TowerRankListController::Ask()
{
    _isToJava = true;
    Request("Tower.RefreshRank").Send(*this, &TowerRankListController::UpdateUIFromJson, [](TowerRankListController& screen) {
        screen._isToJava = false;
    });
}

/// Shows the ranking that the server has sent. Places that nobody has reached are shown as free.
void TowerRankListController::UpdateUIFromJson(const json::object& reply)
{
    _isToJava = false; // the reply has arrived
    DataPort::tower->LoadTime(reply);
    UpdateTextTime();
    const json::value* sent = reply.if_contains("towerlist");
    if (!sent)
        return;
    std::vector<Ptr<TowerRankListCellVo>> rows;
    if (const json::object* one = sent->if_object())
        rows.push_back(New<TowerRankListCellVo>(*one));
    else
        for (const json::value& row : sent->as_array())
            rows.push_back(New<TowerRankListCellVo>(row.as_object()));
    FillPlaces(rows, PlacesInRankings, [](int32_t place) {
        const auto free = New<TowerRankListCellVo>();
        free->rank = place;
        return free;
    });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->rank; });
    tableView->Rows(rows);
    ShowMine();
}

/// Shows the player's own place, and whether he can claim chests for it.
void TowerRankListController::ShowMine()
{
    const auto mine = DataPort::tower->GetMainTower();
    cell_mine->Shown(bool(mine));
    if (mine)
        cell_mine->Data(New<TowerRankListCellVo>(*mine));
    const auto& bands = DataPort::tower->ListBaseTowerRanking();
    // The player's `box` is the id of the row with his award; that row's `box` is the number of chests.
    const auto earned = std::ranges::find(bands, mine ? mine->box : 0, [](const auto& band) { return band->id; });
    txt_boxNum->text = fmt::format("x{}", earned == bands.end() || mine->isget != 0 ? 0 : (*earned)->box);
    btn_getBox->grey = !mine || mine->box < 1 || mine->isget != 0;
    btn_getBox->text = mine && mine->isget == 1 ? Language::DebugGet(15) // "Claimed"
        : btn_getBox->grey                      ? Language::DebugGet(39) // "Not reached"
                                                : Language::DebugGet("dungeons/claim");
}

void TowerRankListController::UpdateTextTime()
{
    const int32_t until = DataPort::tower->awardTime;
    if (until != -1)
        txt_time->text = Language::DebugGet(9085, // "Time left: {0}"
            { Func::dateFormat(
                "d/h/m/s", std::max(0, until - Singleton::Instance()->curServerTime()), /*onlyShowDay=*/false, /*showBefor=*/false) });
}

/// Updates the countdowns. When a new ranking or the awards are due, the data is requested again, at most once a minute.
void TowerRankListController::UpdateTime()
{
    // after: seconds to wait, since the server's clock may be behind; pause: seconds between two requests
    constexpr int32_t after = 2, pause = 60;
    UpdateTextTime();
    const int32_t now = Singleton::Instance()->curServerTime();
    const auto isDue = [now](int32_t time) { return time != -1 && now >= time + after; };
    if (isClosing || _isToJava || !(isDue(DataPort::tower->awardTime) || isDue(DataPort::tower->refreshTime))
        || (_toJavaTime != -1 && now - _toJavaTime < pause))
        return;
    _toJavaTime = now;
    Ask();
}

void TowerRankListController::OnClickOpenQuestion()
{
    constexpr int32_t rules = 36; // the id of the rules in the table of explanations
    const auto tip = New<TipTowerInfoVo>();
    tip->SetRules(rules);
    tip->isShowBtnAward = false;
    for (const auto& band : DataPort::tower->ListBaseTowerRanking()) {
        if (!band->show.empty())
            tip->listAward.push_back(New<AwardListCellVo>(*band));
    }
    MainController::OpenUI("TipTowerInfo", { .data = tip });
}

void TowerRankListController::OnClickGetBox()
{
    const auto mine = DataPort::tower->GetMainTower();
    if (!mine || mine->box < 1 || mine->isget != 0)
        return;
    Request("Tower.GetAward").Send(*this, [](TowerRankListController& screen, const json::object& reply) {
        screen.ShowMine();
        if (const json::value* award = reply.if_contains("boxaward"))
            MainController::OpenUI("TipTowerOpenBox", { .data = values::Text(*award) });
    });
}
