#include "data/guild/records.h"

#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/guild/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/singleton.h"

namespace {

int32_t SecondsOfMilliseconds(const json::value& from) { return values::ToWhole(values::ParsedLong(from) / 1000); }

/// Returns a number from a list, or 0 if there is no such entry, since server lists can be shorter than expected.
int32_t NumberAt(std::string_view text, size_t index, char separator = ',')
{
    const std::string_view entry = values::Entry(text, index, separator);
    return entry.empty() ? 0 : values::ParseInt(entry);
}

}

RECORD(User_guild)
{
    KEYS(ParsedInt, id);
    KEYS(Text, name);
    KEYS(ParsedInt, createuid, lv, exp, todayExp, iconid, border, bg, funds);
    KEYS(Text, note);
    KEYS(ParsedInt, num);
    KEY("auto", Bool, isAuto);
    KEYS(ParsedInt, lvclaim, fightclaim);
    KEYS(Text, slv);
    THEN(self.UpdateData());
    KEYS(Text, sexp);
    THEN(self.UpdateData());
    KEYS(ParsedInt, carpsUid, carpsAward, signNum);
    KEYS(SecondsOfMilliseconds, manitoTime);
    KEYS(Text, embrave);
    KEYS(ParsedInt, hurt, enemy);
    KEYS(Bool, enemytype);
    KEYS(ParsedInt, win, fail, allwin, fightrank);
    KEYS(Text, sname);
    KEYS(ParsedBool, newicon);
    KEYS(Text, leadername, bossblood, bosshp);
}

RECORD(User_guild_member)
{
    KEYS(ParsedInt, id, gid, uid);
    KEYS(Text, name);
    KEYS(ParsedInt, lv, duty, devote, todayDevote, timeLogin, exitTime, signTime, timeJoin);
    KEYS(Text, signAward);
    KEYS(List, active);
    KEYS(ParsedInt, num);
    KEYS(TextForm, thumbs, score);
    KEYS(ParsedInt, fight, devotenum, roleId, dressid);
}

RECORD(User_guild_apply) { KEYS(ParsedInt, gid, uid, time); }

RECORD(User_guild_log)
{
    KEYS(Int, id, zoneid, gid);
    KEYS(Text, info);
    KEYS(Int, time, type);
}

RECORD(User_guild_boss)
{
    KEYS(ParsedInt, gid, uid);
    KEYS(Text, name);
    KEYS(ParsedInt, lv, fight, vip);
    KEYS(ParsedLong, count);
    KEYS(ParsedInt, num, rank);
    KEYS(Text, challenge);
    KEYS(ParsedInt, hitBoss);
    KEYS(Text, gname, bossaward);
    KEYS(ParsedInt, iconid, bg, border, roleId, dressid);
}

// A row without "hitBoss" means that the member can't be reminded.
void User_guild_boss::Update(const json::object& row)
{
    hitBoss = -1;
    Fill(row);
}

Ptr<Base_guild_science> User_guild_science::BaseGuildScience() const { return Rows<Base_guild_science>().Find(sid); }

int32_t User_guild_science::Count() const { return NumberAt(BaseGuildScience()->count, lv); }

bool User_guild_science::IsLvTop() const { return values::Entry(BaseGuildScience()->count, lv).empty(); }

const std::vector<Ptr<User_guild_science>>& User_guild::ListGuildScience()
{
    if (!listGuildScience_) {
        const std::vector<int32_t> levels = values::Numbers(slv), experience = values::Numbers(sexp);
        listGuildScience_.emplace();
        for (size_t i = 0; i < levels.size(); ++i) {
            const User_guild_science science { static_cast<int32_t>(i) + 1, levels[i], i < experience.size() ? experience[i] : 0 };
            listGuildScience_->push_back(New<User_guild_science>(science));
        }
    }
    return *listGuildScience_;
}

Ptr<User_guild_science> User_guild::GetUserGuildScience(int32_t sid)
{
    const auto& all = ListGuildScience();
    const auto found = std::ranges::find_if(all, [&](const auto& each) { return each->sid == sid; });
    return found == all.end() ? nullptr : *found;
}

std::pair<int32_t, int32_t> User_guild::GetScienceData(GuildScienceType type) const
{
    return { NumberAt(slv, static_cast<size_t>(type)), NumberAt(sexp, static_cast<size_t>(type)) };
}

int64_t User_guild::ShopPrice(int64_t price)
{
    const auto research = GetUserGuildScience(GuildScienceType::PRICE);
    const int64_t percent = 100 - (research ? research->Count() : 0);
    return (price * percent + 99) / 100;
}

bool User_guild::GetAwardInfo(int32_t id) const
{
    const Ptr<User>& user = DataPort::user->data;
    const Ptr<User_guild_boss> mine = DataPort::guild->userGuildBoss;
    const Ptr<Base_guild_boss> boss = Rows<Base_guild_boss>().Find(id);
    if (!user || user->gid == 0 || !mine || !boss)
        return false;
    const std::string_view left = values::EntryOfAll(bossblood, boss->sort);
    const int32_t lost = left.empty() ? 0 : 100 - values::ParseInt(left);
    const std::vector<std::string> stages = values::SplitAll(boss->blood);
    const std::vector<std::string> states = values::SplitAll(values::EntryOfAll(mine->bossaward, boss->sort, '|'));
    for (size_t i = 0; i < std::min(stages.size(), states.size()); ++i) {
        if (states[i] == "0" && !stages[i].empty() && lost >= values::ParseInt(stages[i]))
            return true;
    }
    return false;
}

bool User_guild::HasEmbraved(int32_t uid) const { return values::NamesId(embrave, uid); }

double User_guild_member::scoreShow() const
{
    const std::vector<int32_t> parts = values::Numbers(score); // three counts, such as "12,3,4"
    if (parts.size() < 3)
        return 0;
    const double share = (static_cast<double>(parts[0]) + parts[2]) / (static_cast<double>(parts[1]) + 1);
    return std::isfinite(share) ? values::ParseDouble(values::Fixed(share, 1)) : 0;
}

int32_t User_guild_member::LoginDay() const { return timeLogin == 0 ? 0 : (Singleton::Instance()->curServerTime() - timeLogin) / 86400; }
