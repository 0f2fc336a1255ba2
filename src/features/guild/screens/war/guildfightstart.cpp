#include "features/guild/screens/war/guildfightmatching.h"

#include "battle/flow/gameinfo.h"
#include "battle/modes/room/roombattle.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/guild/warrecords.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "ui/common/notices/tipport.h"

// This file contains how the battle against another guild begins, and how the search continues if the opponent has left.

using M::Language;
using M::Battle::GameInfo;

/// Begins the battle only if the own team is complete. The room's master may be a cheat who has requested the battle server early, to fight
/// two against one.
void GuildFightMatching::BattleStartD()
{
    if (phase_ != Phase::Searching)
        return;
    opensRoom_ = true; // if no battle comes of this room, the next search opens a new one
    if (!search_->IsTogether(rooms))
        return SearchOn();
    StopDownTime();
    CloseRoom();
    Go(Phase::Starting, ProcessStartBattle());
}

/// If the opponent has left before the battle could begin, a player without teammates searches on. Larger teams would lose each other on
/// the way, so they return to the guild's room.
Routine GuildFightMatching::ProcessStartBattle()
{
    const auto fetched = New<Fetched>();
    const auto begun = New<bool>(false);
    GameInfo::netUserPet.clear();
    GameInfo::SetNetUserPet(rooms.Me()->number, /*index=*/0, mainRole);
    co_await MeetOthers(fetched, /*type=*/0);
    if (!fetched->failed) {
        json::object battle = BattleData();
        const bool hasOpponents = battle.at("gid2") != 0;
        if (!hasOpponents && search_->IsAlone())
            co_return SearchOn();
        if (hasOpponents)
            co_await RoomBattle::Load(nullptr, std::move(battle), begun);
    }
    if (*begun)
        co_return;
    TipPort::ViewUnblock(*this);
    TipPort::ViewRetry(Language::DebugGet(22012), [self = Ref<GuildFightMatching>(*this)] { // "The connection to the other players was…"
        if (self && self->phase_ == Phase::Starting)
            self->GoHome();
    });
}

/// Continues the search with a new room, which the team's owner opens. The current room is closed, so no other opponents can enter it.
void GuildFightMatching::SearchOn()
{
    if (search_->isCalledOff)
        return GoHome();
    DropOthers(); // forget the teammates, who leave the room now, too: otherwise the search would end because one of them has left
    Go(Phase::Searching, Search(Leaving::ForGood));
}

/// Returns who fights against whom, for the game server.
json::object GuildFightMatching::BattleData() const
{
    const int32_t own = DataPort::guild->userGuild->id;
    std::string ours = std::to_string(DataPort::user->data->uid), theirs;
    int32_t guild = 0;
    for (const Ptr<room::Player>& player : Others()) {
        const int32_t of = M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERGUILDID, 0);
        if (of == own) {
            ours += "," + player->user;
        } else {
            theirs += (theirs.empty() ? "" : ",") + player->user;
            guild = of;
        }
    }
    return { { "unique_code", rooms.Current()->name }, { "city", vo->dataBase->id }, { "gameTime", vo->dataBase->gameTime },
        { "gid1", own }, { "uid1", ours }, { "gid2", guild }, { "uid2", theirs } };
}
