#include "battle/hud/results/fightend.h"

#include "battle/net/utility.h"
#include "data/base/dataport.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"

namespace M::Battle {

namespace {

/// Reads the number at the beginning of a text. Returns 0 if there is none, so that the result is shown anyway.
int32_t Leading(std::string_view text) { return std::atoi(std::string(text).c_str()); }

/// Returns a number of the reply, or 0 if it is missing.
int32_t Number(const json::object& from, std::string_view key) { return Leading(::values::TextIn(from, key)); }

/// Returns an object inside the reply, or an empty one.
const json::object& Inner(const json::object& from, std::string_view key)
{
    static const json::object none;
    const json::value* found = from.if_contains(key);
    return found && found->is_object() ? found->get_object() : none;
}

/// Creates a record with what most modes have in common: stars, experience, gold and other rewards.
template <class T>
Ptr<T> With(const FightEnd& end, const FightAwards& awards, int32_t gold)
{
    const auto made = New<T>();
    made->star = end.star;
    made->starStr = end.starStr;
    if (!awards.entries.empty()) {
        made->expPet = awards.expPet;
        made->expRole = awards.expRole;
        made->gold = gold;
        made->goldextra = awards.gold - gold;
    }
    made->awards = awards.others;
    return made;
}

/// Creates the data for the result panel of a stage. The panel shows gold above the stage's usual amount separately.
Ptr<FightEndVo> Stage(const FightEnd& end, const json::object& reply)
{
    if (!end.isWin)
        return New<FightEndVo>();
    const Ptr<FightStartCommon> start = end.mode->fightStartCommon();
    const Ptr<User_copy> stage = start && !start->isAct ? DataPort::copy->GetSection(start->id) : nullptr;
    const auto made = With<FightEndCommonVo>(end, FightAwards(reply), stage ? stage->baseData()->gold : end.mode->fightStartType->gold);
    made->ucp = stage;
    made->goldextra = std::max(0, made->goldextra);
    return made;
}

/// Creates the data for the result panel of a side story. After a defeat, it contains hints.
Ptr<FightEndVo> SideStory(const FightEnd& end, const json::object& reply)
{
    const Ptr<FightStartGaiden> start = end.mode->fightStartGaiden();
    const auto made = end.isWin ? With<FightEndGaidenVo>(end, FightAwards(reply), end.mode->fightStartType->gold) : New<FightEndGaidenVo>();
    made->goldextra = std::max(0, made->goldextra);
    if (!end.isWin && start)
        made->tips = start->fightEndTips;
    return made;
}

/// Creates the data for the result panel of a battle against a famous hero.
Ptr<FightEndVo> Famous(const FightEnd& end, const json::object& reply)
{
    return With<FightEndFamousVo>(end, FightAwards(reply), end.mode->fightStartType->gold);
}

/// Creates the data for the result panel of a campaign battle.
Ptr<FightEndVo> Campaign(const FightEnd& end, const json::object& reply)
{
    const auto made = With<FightEndCampaignVo>(end, FightAwards(reply), end.mode->fightStartType->gold);
    if (const Ptr<FightStartCampaign> start = end.mode->fightStartCampaign())
        made->chapter = start->chapter;
    return made;
}

/// Creates the data for the result panel of an arena battle. "data" in the reply is a line of the ranking, separated by commas. Entry 1 is
/// the new rank. The best rank is entry 4, or entry 5 if crystals were won.
Ptr<FightEndVo> Arena(const FightEnd& end, const json::object& reply)
{
    const json::value* data = reply.if_contains("data");
    if (!end.isWin || !data || !data->is_string())
        return New<FightEndVo>();
    const std::string line = json::value_to<std::string>(*data);
    const FightAwards awards(reply);
    const auto made = New<FightEndArenaVo>();
    made->curRank = Leading(::values::EntryOfAll(line, 1, ','));
    made->bestRank = Leading(::values::EntryOfAll(line, line.find("spar") == line.npos ? 4 : 5, ','));
    made->rankBefore = end.rankBefore;
    made->spar = awards.Sum("spar");
    made->honor = awards.Sum("badge");
    made->star = end.star;
    return made;
}

/// Creates the data for the result panel of a battle against the boss of the day: the player's rank and total damage.
Ptr<FightEndVo> BossWorld(const FightEnd&, const json::object& reply)
{
    const json::object& ranking = Inner(reply, "user_worldboss_ranking");
    const auto made = New<FightEndBossWorldVo>();
    made->rank = Number(ranking, "rank");
    made->damage = Number(ranking, "total");
    made->isOfDay = true;
    made->awards = FightAwards(reply).Without({});
    return made;
}

/// Creates the data for the result panel of a battle against another player's boss.
Ptr<FightEndVo> BossWorldHelp(const FightEnd&, const json::object& reply)
{
    const auto made = New<FightEndBossWorldHelpVo>();
    made->damage = Number(Inner(reply, "user_worldboss_ranking"), "hurt");
    made->awards = FightAwards(reply).Without({});
    return made;
}

/// Creates the data for the result panel of a battle against the guild's boss.
Ptr<FightEndVo> BossGuild(const FightEnd& end, const json::object& reply)
{
    const auto made = New<FightEndBossGuildVo>();
    made->rank = Number(reply, "rank");
    made->damage = reply.contains("hurt") ? Number(reply, "hurt") : end.damage; // the server adds bonuses to the damage
    made->awards = FightAwards(reply).Without({});
    return made;
}

/// Creates the data for the result panel of the contest of masks.
Ptr<FightEndVo> Wulin(const FightEnd&, const json::object& reply)
{
    const auto made = New<FightEndWulinVo>();
    made->gold = FightAwards(reply).gold;
    return made;
}

/// Creates the data for the result panel of a battle for bounties.
Ptr<FightEndVo> Reward(const FightEnd& end, const json::object& reply)
{
    const auto made = New<FightEndRewardVo>();
    made->iconUrl = end.iconUrl;
    made->gold = FightAwards(reply).Last("wh"); // soul fuel
    return made;
}

/// Creates the data for the result panel of a floor of the tower, with the life that each hero has left.
Ptr<FightEndVo> Tower(const FightEnd& end, const json::object& reply)
{
    const FightAwards awards(reply);
    const Ptr<FightStartTower> start = end.mode->fightStartTower();
    const auto made = New<FightEndTowerVo>();
    made->star = end.star;
    made->isBoss = start && start->isBoss;
    made->icons = end.heroIcons;
    made->values = end.heroLives;
    made->allDead = std::ranges::none_of(end.heroLives, [](float life) { return life > 0; });
    made->food = awards.Last("food");
    made->gold = awards.gold;
    made->awards = awards.Without({ "food", "gold" });
    return made;
}

/// Creates the data for the result panel of a match of the high ladder.
Ptr<FightEndVo> Ladder(const FightEnd& end, const json::object& reply)
{
    if (!reply.contains("highCount") && !M_Utility::isNetGame)
        return New<FightEndVo>();
    const auto made = New<FightEndLadderVo>();
    made->points = reply.contains("changeCount") ? Number(reply, "changeCount") : end.deltaScore;
    made->totalscore = Number(reply, "highCount");
    return made;
}

/// Creates the data for the result panel of a ranked match. The reply contains the points won or lost, the new level, the points within
/// that level, and those that the next one needs.
Ptr<FightEndVo> Rank(const FightEnd&, const json::object& reply)
{
    const auto made = New<FightEndVo_Rank>();
    made->points = Number(reply, "score1");
    made->data = Number(reply, "score2");
    made->currentScore = Number(reply, "score3");
    made->scoreMax = Number(reply, "score4");
    made->award = FightAwards(reply).Without({});
    return made;
}

/// Creates the data for the result panel of a battle against a boss. The reply has three groups of rewards: for the best player, for large
/// teams, and for everybody. The panel marks those of the first two groups.
Ptr<FightEndVo> TeamBoss(const FightEnd& end, const json::object& reply)
{
    const auto made = end.team ? New<FightEndVo_Boss>(*end.team) : New<FightEndVo_Boss>();
    std::vector<std::string> awards;
    const auto take = [&](const char* group, int32_t& endsAt) {
        const auto entries = ::values::Split(::values::TextIn(reply, group));
        awards.insert(awards.end(), entries.begin(), entries.end());
        if (!entries.empty())
            endsAt = int32_t(awards.size());
    };
    take("mvp_award", made->mvpStartIndex);
    take("extra_award", made->extraStartIndex);
    take("nol_award", made->awardStartIndex);
    made->award = ::values::Join(awards);
    return made;
}

/// Creates the data for the result panel of a battle between guilds.
Ptr<FightEndVo> GuildFight(const FightEnd& end, const json::object& reply)
{
    const auto made = New<FightEndVo_Guild>();
    if (end.team) {
        made->playerList = end.team->playerList;
        made->valueNazme = end.team->valueNazme;
    }
    made->points = Number(reply, "score");
    const FightAwards awards(reply);
    const int32_t strength = awards.Last("strength");
    made->gold = strength > 0 ? strength : -1;
    made->gold2 = awards.entries.empty() ? -1 : awards.Last("consCoin"); // -1: the reply doesn't contain these numbers
    made->award = awards.Without({ "strength", "consCoin" });
    return made;
}

constexpr const char *won = "FEVictoryCommon", *lost = "FEFailureCommon";

/// Indexed by FightResultWinType.
const FightEndKind kinds[] {
    { won, lost, Stage },
    { "FEVictoryArena", lost, Arena },
    { "FEVictoryBossWorld", "", BossWorld },
    { "FEVictoryBossWorldHelp", "", BossWorldHelp },
    { "FEVictoryBossGuild", "", BossGuild },
    { "FEVictoryWulin", lost, Wulin },
    { "FEVictoryReward", "FEFailureReward", Reward },
    { "FEVictoryTower", lost, Tower },
    { "FEVictoryLadder", "FEFailureLadder", Ladder },
    { "FEVictoryNetRank", "FEFailureNetRank", Rank },
    { "FEVictoryNetBoss", lost, TeamBoss },
    { "FEVictoryNetArmy", "FEFailureNetArmy", GuildFight },
    { won, "FEFailureGaiden", SideStory },
    { won, lost, Famous },
    { won, "FEFailureCampaign", Campaign },
};

}

const FightEndKind& FightEndKind::Of(FightResultWinType kind)
{
    if (size_t(kind) >= std::size(kinds))
        throw std::out_of_range(fmt::format("there is no result of kind {}", int32_t(kind)));
    return kinds[size_t(kind)];
}

FightAwards::FightAwards(const json::object& reply)
{
    const json::value* sent = reply.if_contains("addWards");
    if (!sent)
        sent = reply.if_contains("addAwards");
    if (!sent || !sent->is_string())
        return;
    entries = ::values::Split(json::value_to<std::string>(*sent));
    expPet = Last("pexp");
    for (const std::string& entry : entries) {
        if (entry.find("exp") != entry.npos && entry.find("pexp") == entry.npos)
            expRole = Leading(::values::EntryOfAll(entry, 1, ':'));
    }
    gold = Last("gold");
    others = Without({ "exp", "gold" });
}

int32_t FightAwards::Last(std::string_view word) const
{
    const auto found
        = std::find_if(entries.rbegin(), entries.rend(), [&](const std::string& entry) { return entry.find(word) != entry.npos; });
    return found == entries.rend() ? 0 : Leading(::values::EntryOfAll(*found, 1, ':'));
}

int32_t FightAwards::Sum(std::string_view word) const
{
    int32_t sum = 0;
    for (const std::string& entry : entries)
        sum += entry.find(word) == entry.npos ? 0 : Leading(::values::EntryOfAll(entry, 1, ':'));
    return sum;
}

std::string FightAwards::Without(std::initializer_list<std::string_view> words) const
{
    std::vector<std::string> rest = entries;
    std::erase_if(rest, [&](const std::string& entry) {
        return std::ranges::any_of(words, [&](std::string_view word) { return entry.find(word) != entry.npos; });
    });
    return values::Join(rest);
}

}
