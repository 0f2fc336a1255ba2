#include "features/activities/server/plans.h"
#include "servers/game.h"

#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

/// The plan in which players exchange items for others.
namespace {

using server::Player;

struct Offer {
    const char *cost, *reward;
    int32_t times; // how often each player can use the offer; -1: without a limit
};
constexpr Offer offers[] {
    { "gold:15000", "i_1302:1", 5 },
    { "i_1000:10,gold:5000", "i_1218:1", 3 },
    { "i_1012:10,i_1001:5,gold:20000", "i_1219:1", 2 },
    { "i_1301:2,i_1302:1", "i_1303:4", 5 },
    { "spar:30", "gold:30000", -1 },
};

/// Returns a list with this entry for each offer.
std::string All(std::string_view entry) { return values::Join(std::vector<std::string>(std::size(offers), std::string(entry))); }

/// Returns the player's record of this plan, which replaces that of an earlier one.
json::object& Record(Player& player, int64_t pid)
{
    if (!player.HasRow("user_plan_exchange", pid, "pid")) {
        player.Rows("user_plan_exchange").clear();
        player.Add("user_plan_exchange", { { "pid", pid }, { "getnum", All("0") }, { "status", All("0") } });
    }
    return player.Row("user_plan_exchange", pid, "pid");
}

int64_t PlanOf(Player& player, const json::object& params)
{
    return server::RunningPlan(player, params, PlanType::P27_ExchangeActivity).at("id").to_number<int64_t>();
}

bool CanPay(const Player& player, std::string_view costs)
{
    return std::ranges::all_of(values::Split(costs), [&player](const std::string& cost) {
        return player.Has(values::Entry(cost, 0, ':')) >= values::ParseLong(values::Entry(cost, 1, ':'));
    });
}

/// Returns whether the plan needs a red dot: the player has marked an offer and can use it now.
bool IsReminded(Player& player, int64_t pid)
{
    const json::object& record = Record(player, pid);
    const std::vector<std::string> marks = values::Split(record.at("status").as_string()),
                                   done = values::Split(record.at("getnum").as_string());
    for (size_t i = 0; i < std::size(offers); ++i)
        if (marks.at(i) == "1" && (offers[i].times == -1 || values::ParseInt(done.at(i)) < offers[i].times)
            && CanPay(player, offers[i].cost))
            return true;
    return false;
}

const server::PlanKind kind { PlanType::P27_ExchangeActivity,
    { .name = { "Quay Fair", "码头集市" }, .update = [](Player& player, json::object& plan, json::object&) {
         plan["status"] = IsReminded(player, plan.at("id").to_number<int64_t>()) ? 1 : 0;
         std::string lines = "quayfair#"
             + server::Say({ "Sailors are back with full holds. Bring what you have too much of, and take home what you lack.",
                 "水手满载而归。带上你多余的物品，换回你缺少的。" });
         for (const Offer& offer : offers)
             lines += fmt::format("\n{}#{}#{}", offer.cost, offer.reward, offer.times);
         plan["property"] = lines;
     } } };

const server::Answers answers {
    { "PlanExchange.open", "pid number",
        [](Player& player, const json::object& params) -> json::object {
            return { { "user_plan_exchange", Record(player, PlanOf(player, params)) } };
        } },
    { "PlanExchange.setStatus", "pid number, status numbers",
        [](Player& player, const json::object& params) -> json::object {
            const std::vector<std::string> marks = values::Split(values::TextForm(params.at("status")));
            if (marks.size() != std::size(offers)
                || std::ranges::any_of(marks, [](const std::string& mark) { return mark != "0" && mark != "1"; }))
                throw server::Refusal({ "These marks couldn't be saved.", "标记保存失败" });
            json::object& record = Record(player, PlanOf(player, params));
            record["status"] = values::Join(marks);
            return { { "user_plan_exchange", record } };
        } },
    { "PlanExchange.getAward", "pid number, index number",
        [](Player& player, const json::object& params) -> json::object {
            const int64_t pid = PlanOf(player, params), index = params.at("index").to_number<int64_t>();
            if (index < 0 || index >= std::ssize(offers))
                throw server::Refusal({ "There is no such offer.", "该兑换不存在" });
            const Offer& offer = offers[index];
            std::vector<std::string> done = values::Split(values::TextForm(Record(player, pid).at("getnum")));
            const int32_t before = values::ParseInt(done.at(size_t(index)));
            if (offer.times != -1 && before >= offer.times)
                throw server::Refusal({ "You have reached the limit for this exchange.", "已达兑换上限" });
            player.Take(offer.cost);
            const std::string reward = player.Give(offer.reward);
            done[size_t(index)] = std::to_string(before + 1);
            Record(player, pid)["getnum"] = values::Join(done);
            return { { "addWards", reward }, { "user_plan_exchange", Record(player, pid) } };
        } },
};

}
