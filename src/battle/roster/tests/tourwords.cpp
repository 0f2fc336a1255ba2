#include "battle/fighter/character.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "core/constutility.h"
#include "platform/values/convert.h"
#include "testing/run.h"

#include <boost/algorithm/string/replace.hpp>

// Commands of tours for what fighters do, and for how strong they are.

namespace {

using tour::Args;
using tour::Run;

int32_t Summoned()
{
    using M::Battle::InGameManager;
    return !InGameManager::IsValid() ? 0 : int32_t(std::ranges::count_if(InGameManager::I()->allList, [](const auto& fighter) {
        return fighter && fighter->hasMaster() && !fighter->IsDied();
    }));
}

/// Returns the new value of a column. The value `15>1` replaces a part of a text; any other replaces the whole column.
json::value Changed(const json::value& before, const std::string& value)
{
    if (const size_t arrow = value.find('>'); arrow != value.npos)
        return json::value(boost::replace_all_copy(std::string(before.as_string()), value.substr(0, arrow), value.substr(arrow + 1)));
    if (before.is_bool())
        return value != "0";
    return before.is_string() ? json::value(value) : json::value(values::ParseLong(value));
}

void Change(Run& run, const Args& args)
{
    server::Player& player = run.TheClient().game.Find(run.Account());
    const auto change = [&args](json::object& row) {
        if (json::value* column = row.if_contains(args[1]))
            *column = Changed(*column, args[2]);
    };
    if (player.All().at(args[0]).is_object())
        change(player.Record(args[0]));
    else
        for (json::value& row : player.Rows(args[0]))
            change(row.as_object());
    run.Do({ "given", "gold:1" }); // the client receives the change with the server's next answer
}

const tour::Words words {
    { "seed NUMBER", "what fights draw by chance goes on from there; the same number gives the same fight",
        [](Run& run, const Args& args) { run.TheClient().world.random.Seed(uint32_t(args.Number(0))); } },
    { "summoned NUMBER [SECONDS]", "until so many fight for whoever has called them",
        [](Run& run, const Args& args) {
            run.Until([&] { return Summoned() >= args.Number(0); }, args.Number(1, 60),
                [] { return fmt::format("only {} were summoned", Summoned()); });
        } },
    { "perish NAME", "the fighter of that name dies",
        [](Run& run, const Args& args) {
            const auto& all = M::Battle::InGameManager::I()->allList;
            const std::vector<std::string> names = run.Meant(args[0]);
            const auto found = std::ranges::find_if(all, [&names](const auto& fighter) {
                return fighter && !fighter->IsDied() && std::ranges::find(names, fighter->StageObjectName()) != names.end();
            });
            if (found == all.end())
                throw std::runtime_error(fmt::format("{} doesn't stand in the field", args[0]));
            (*found)->DoKill({});
            run.TheClient().Pass(0.1);
        } },
    { "boss MOVE", "the boss in the field turns to the player's hero and begins that move",
        [](Run& run, const Args& args) {
            const M::Battle::InGameManager& battle = *M::Battle::InGameManager::I();
            const auto boss = std::ranges::find_if(battle.enemyList,
                [](const auto& enemy) { return enemy && !enemy->IsDied() && enemy->object->tag == ConstUtility::TagBoss; });
            if (boss == battle.enemyList.end())
                throw std::runtime_error("there is no boss in the field");
            const Ptr<M::MoveInfo> move = (*boss)->GetMove(args[0]);
            if (!move)
                throw std::runtime_error(fmt::format("the boss has no move {}", args[0]));
            (*boss)->AddlockTarget(*battle.player);
            (*boss)->KillCurrentMove();
            (*boss)->CastMove(move, true);
            run.TheClient().Pass(0.1);
        } },
    { "change TABLE COLUMN VALUE", "in the player's record, or in all its rows: `change user_pet lv 20`; `15>1` replaces part of a text",
        Change },
};

}
