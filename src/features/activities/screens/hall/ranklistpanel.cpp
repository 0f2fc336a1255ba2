#include "features/activities/screens/hall/ranklistpanel.h"

#include "data/activities/newrankport.h"
#include "data/activities/port.h"
#include "data/base/dataport.h"
#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/ranktype.h"
#include "data/texts/language.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "platform/values/members.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/countdown.h"
#include "ui/common/widgets/guildicon.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(ActivityRankListCellPlayer, img_icon, obj_has, obj_non, guildCell, cell, img_fight_flower, txt_name, txt_fight)
DESCRIBE(ActivityRankListCell, img, txt_title, trans_player, btn_good, OnClickGoTo, OnClickGood, OnBtnClickGoTo, OnBtnClickGood)
DESCRIBE(ActivityPanelRankList, cells, txt_time, OnOver, OnBtnClickGoTo, OnBtnClickGood, OnClickOpenAwards)

using M::Language;

static const bool registered = HallPanel(ActivityType::RankList, "ActivityPanelRankList");

namespace {

using enum ActivityRankListType;

constexpr size_t places = 3; // the number of places that each ranking shows

}

// ---- A player in a ranking ----

void ActivityRankListCellPlayer::SetData(ActivityRankListType type, int32_t index, const json::object* entry)
{
    img_icon->Show(index + 1);
    obj_has->Shown(entry != nullptr);
    obj_non->Shown(entry == nullptr);
    if (!entry)
        return;
    const bool isGuild = type == GuildBoss;
    txt_name->text = Escaped(values::TextIn(*entry, isGuild ? "gname" : "name"));
    txt_fight->text
        = isGuild ? Func::NumAddUint(values::IntIn(*entry, "count")) : values::TextIn(*entry, type == Fight ? "fight" : "flower");
    img_fight_flower->src = type == Fight ? "ui/flame" : isGuild ? "func/boss" : "item/flower";
    guildCell->Shown(isGuild);
    cell->Shown(!isGuild);
    UpdateIcon(type, *entry);
}

/// Shows the emblem of a guild, or the portrait of a player's first hero in the costume that it wears.
void ActivityRankListCellPlayer::UpdateIcon(ActivityRankListType type, const json::object& entry)
{
    if (type == GuildBoss)
        return guildCell->setData(values::IntIn(entry, "iconid"), values::IntIn(entry, "border"), values::IntIn(entry, "bg"));
    const json::value* hero = entry.if_contains("pets");
    if (!hero || !hero->is_object() || hero->get_object().empty())
        return cell->Shown(false);
    const auto data = New<CommonCellData>(Any(NewRecord<User_pet>(hero->get_object())));
    data->hideLv = data->isHideStar = true;
    data->quality = 0;
    if (const int32_t dress = values::IntIn(entry, "dressid"); dress != 0) {
        const auto row = DataPort::dress->ListBaseDress.Find(dress);
        data->urlPic = row ? row->head : data->urlPic;
    }
    cell->Data(data);
    cell->onPointerClick = [uid = values::TextIn(entry, "uid")](Ref<CommonCell>) { TipPort::ViewUserInfoCity(uid); };
}

// ---- A ranking ----

void ActivityRankListCell::SetData(ActivityRankListType type, const json::array& entries)
{
    type_ = type;
    img->src = type == Fight ? "ui/flame" : type == GuildBoss ? "func/boss" : "item/flower";
    txt_title->text = Language::DebugGet(type == Fight ? "activities/rankfight"
            : type == GuildBoss                        ? "activities/rankguild"
                                                       : "activities/rankflower");
    while (players.size() < places)
        players.push_back(templates.Make<ActivityRankListCellPlayer>("ActivityRankListCellPlayer", *trans_player));
    for (size_t i = 0; i < places; ++i)
        players[i]->SetData(type, int32_t(i), i < entries.size() ? entries[i].if_object() : nullptr);
    UpdateGood();
}

void ActivityRankListCell::Wait()
{
    for (const auto& player : players)
        player->Wait();
}

// Status 0 means that the prize for cheering can still be claimed, 1 that it was claimed.
void ActivityRankListCell::UpdateGood()
{
    const auto& user = DataPort::newRank->userNewRank;
    const int32_t status = user ? user->GetStatus(type_) : -1;
    if (status == 0 || status == 1)
        btn_good->grey = status == 1;
    btn_good->dot = status == 0;
}

// ---- The panel ----

void ActivityPanelRankList::OnStart()
{
    baseData = DataPort::activity->baseActivList.Find(int32_t(ActivityType::RankList));
    if (!baseData || baseData->HasEnded()) {
        TipPort::ViewSys(Language::DebugGet(9069)); // "This event has ended."
        return object->Destroy();
    }
    for (size_t i = 0; i < cells.size(); ++i) {
        cells[i]->SetData(ActivityRankListType(i), {});
        cells[i]->Wait();
    }
    Request("NewRank.init").Send(*this, &ActivityPanelRankList::OnInit);
}

void ActivityPanelRankList::OnInit(const json::object& reply)
{
    const json::value* given = reply.if_contains("rankList");
    const json::array* lists = given ? given->if_array() : nullptr;
    for (size_t i = 0; i < cells.size(); ++i) {
        const json::array* entries = lists && i < lists->size() ? (*lists)[i].if_array() : nullptr;
        cells[i]->SetData(ActivityRankListType(i), entries ? *entries : json::array());
    }
    ActivityTime();
}

/// Starts the countdown until the end of the activity's last day.
void ActivityPanelRankList::ActivityTime()
{
    if (baseData->days == 0)
        return txt_time->object->Active(false);
    constexpr int32_t day = 86'400;
    txt_time->pattern = Language::DebugGet(9085); // "Time left: {0}"
    txt_time->Until(Singleton::Instance()->dayZero + (baseData->HowDay() + 1) * day);
}

void ActivityPanelRankList::OnOver() { txt_time->object->Find<Label>()->text = Language::DebugGet(9069); } // "This event has ended."

/// Opens the screen with the whole ranking, or the list of guild bosses.
void ActivityPanelRankList::OnBtnClickGoTo(int32_t type)
{
    if (type == int32_t(GuildBoss)) {
        if (DataPort::user->GetUser()->gid == 0)
            return TipPort::ViewSys(Language::DebugGet(378)); // "Join a guild first."
        MainController::OpenUI("GuildEnemyList");
        return;
    }
    const bool isFight = type == int32_t(Fight);
    if (!OpenFunc::IsOpen(isFight ? p排行榜 : h好友))
        return TipPort::ViewSys(Language::DebugGet(9)); // "Not open yet."
    MainController::OpenUI("Ranking", { .data = isFight ? Rank::RankType::Fight : Rank::RankType::Flower });
}

/// Cheers for a ranking, for which the player gets a prize.
void ActivityPanelRankList::OnBtnClickGood(int32_t type)
{
    const auto& user = DataPort::newRank->userNewRank;
    const int32_t status = user ? user->GetStatus(type) : -1;
    if (status == 1)
        return TipPort::ViewSys(Language::DebugGet(9119)); // "You have this reward already."
    if (status != 0)
        return;
    Request("NewRank.award_NewRank", { { "type", type } }).Send(*this, [](ActivityPanelRankList& panel, const json::object& reply) {
        TipPort::ShowAwards(reply);
        for (const auto& cell : panel.cells)
            cell->UpdateGood();
    });
}

void ActivityPanelRankList::OnClickOpenAwards() { MainController::OpenUI("RankListAwardInfo"); }
