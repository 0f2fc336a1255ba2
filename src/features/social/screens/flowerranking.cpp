#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/ranktype.h"
#include "data/social/records.h"
#include "data/texts/language.h"
#include "features/social/screens/flowers.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "net/socketcontroller.h"
#include "platform/values/members.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewmanager.h"

// The weekly ranking of players by the flowers that they have received.

DESCRIBE(FlowerRankingCell, rank, txtName, txtGetNum, cell)
DESCRIBE(TipFlowerRanking, list, txt_time, txt_rank, txt_getNum, txt_tip, cellCurr, cellWeek, layoutPrize, btn_get, OnClickGetBox)

using M::Language;

void FlowerRankingCell::UpdateUI()
{
    rank->Show(data->rank);
    txtName->text = Escaped(data->name);
    txtGetNum->text = std::to_string(data->getNum);
    const auto prize = TipFlowerRanking::getLayerBuyRankVO(data->rank);
    cell->Shown(bool(prize));
    if (prize)
        cell->Show(prize->award);
}

void TipFlowerRanking::Show()
{
    if (UIViewManager::HasPanelActiv(UIViewName::FLOWER_RANK))
        return;
    SocketController::api("Social.Open", {}, [](const json::object& reply) {
        if (reply.contains("awardTime"))
            MainController::Reopen(UIViewName::RANKING, { .data = Rank::RankType::Flower });
    });
}

Ptr<Base_flower_ranking> TipFlowerRanking::getLayerBuyRankVO(int32_t place)
{
    return Rows<Base_flower_ranking>().First([place](const Base_flower_ranking& tier) { return tier.min <= place && place <= tier.max; });
}

void TipFlowerRanking::OnBeforeShow()
{
    endTime = halfTime = 0;
    updataUI();
    if (DataPort::user->data->flowerRank == 0)
        txt_rank->text = ""; // The reply contains the rank, so it isn't known yet whether the player has one.
    Request("Social.Open").Send(*this, &TipFlowerRanking::Take);
}

/// Loads a reply, which contains the whole ranking or only a part of its data. Places without a player are shown as well.
void TipFlowerRanking::Take(const json::object& reply)
{
    values::Read(reply, "awardTime", endTime);
    values::Read(reply, "refreshTime", halfTime);
    if (const json::value* board = reply.if_contains("flowerList")) {
        std::vector<Ptr<FlowerRankingVo>> rows;
        ForEachRow(*board, [&](const json::object& row) {
            rows.push_back(New<FlowerRankingVo>(FlowerRankingVo {
                values::ParsedInt(row.at("flowerRank")), values::ParsedInt(row.at("flower")), values::TextForm(row.at("name")) }));
        });
        std::ranges::stable_sort(rows, {}, [](const auto& row) { return std::pair(row->rank, -row->getNum); });
        // "Nobody yet"
        FillPlaces(rows, RankedPlaces,
            [](int32_t rank) { return New<FlowerRankingVo>(FlowerRankingVo { .rank = rank, .name = Language::DebugGet(16032) }); });
        list->Rows(rows);
    }
    updataUI();
}

/// Shows the prize for the player's current place, and the weekly prize that the player has earned and can claim.
void TipFlowerRanking::updataUI()
{
    const auto& user = DataPort::user->data;
    const auto& social = DataPort::social->uSocial;
    // "Unranked", "Rank {0}"
    txt_rank->text = user->flowerRank == 0 ? Language::DebugGet(13061) : Language::DebugGet(13062, { user->flowerRank });
    txt_getNum->text = std::to_string(user->flower);
    const auto own = getLayerBuyRankVO(user->flowerRank);
    cellCurr->Shown(bool(own));
    if (own)
        cellCurr->Show(own->award);
    const int32_t tier = social ? social->rankid : 0;
    const auto earned = Rows<Base_flower_ranking>().First([tier](const Base_flower_ranking& row) { return row.id >= tier; });
    const bool hasPrize = tier != 0 && earned;
    layoutPrize->Shown(hasPrize);
    txt_tip->Shown(!hasPrize);
    if (hasPrize)
        cellWeek->Show(earned->award);
    const bool isOpen = hasPrize && !social->isGet;
    btn_get->text = hasPrize && social->isGet ? Language::DebugGet(15) : Language::DebugGet(hasPrize ? "mail/claim" : "39"); // "Claimed"
    btn_get->grey = !isOpen;
    btn_get->touch = isOpen ? Touchable::On : Touchable::Off;
    for (const char* key : { "menu/social/flowerRecord/weekAward/get", "menu/social/flowerRecord/weekAward", "menu/social/flowerRecord",
             "menu/social", "menu" })
        DataPort::redMessage->UpdateMessageByName(key);
}

/// Updates the remaining time once a second. Sends at most one request a minute: for the prizes when the week is over, or for the current
/// ranking.
void TipFlowerRanking::OnFrame()
{
    constexpr int32_t minute = 60, refresh = 300;
    const int32_t now = Singleton::Instance()->curServerTime();
    if (endTime == 0 || std::exchange(shown_, now) == now)
        return;
    if (endTime >= now)
        txt_time->text = Language::DebugGet(9085, { Func::dateFormat("d/h/m/s", endTime - now) }); // "Time left: {0}"
    if (now - currTime < minute)
        return;
    if (endTime < now) { // The server's clock may be a moment behind, so this may be repeated.
        currTime = endTime = now;
        Request("Social.ResetAward").Quietly().Send(*this, &TipFlowerRanking::Take);
    } else if (halfTime <= now) {
        currTime = now;
        halfTime = now + refresh;
        Request("Social.RefreshRank").Quietly().Send(*this, &TipFlowerRanking::Take);
    }
}

/// Claims the prize of the last week.
void TipFlowerRanking::OnClickGetBox()
{
    Request("Social.GetAward").Send(*this, [](TipFlowerRanking& board, const json::object& reply) {
        if (!reply.contains("boxaward"))
            return;
        TipPort::ViewAwardList(values::TextForm(reply.at("boxaward")));
        board.updataUI();
    });
}
