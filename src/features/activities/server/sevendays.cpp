#include "features/activities/server/plans.h"

#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/greeting.h"
#include "servers/unclaimed.h"

// The seven-day events: each day has pages with tasks, and claimed tasks fill reward boxes.

namespace {

using server::Player;

/// A task: the action that is counted, the number needed on the first day, and how much this number grows each day.
struct Goal {
    const char* deed;
    int64_t first, more;
    const char* award;
    server::Words title;
    const char* view; // the screen that "Go" opens, and the number of its page if that isn't the first one: "ChouCard#4"
};

enum class Kind { Tasks, Recharges, Offer };

struct Page {
    server::Words name;
    Kind kind;
    std::vector<Goal> goals;
};

/// An article that is sold on one day, with its price and the higher one from before.
struct Offer {
    int32_t price, before;
    const char* award;
    server::Words title, info;
};

struct Event {
    PlanType type;
    int32_t days;
    server::Words name, info;
    const char* boxes; // a line for each reward box: the points that open it, and its award
    std::vector<Page> pages; // the pages that each day has
    std::vector<Offer> offers; // one for each day
};

/// Returns both events with all their tasks, boxes and offers.
const std::vector<Event>& Events()
{
    static const std::vector<Event> events {
        { PlanType::P16_SevenDay, 7, { "Seven Days of Lanterns", "七日灯会" },
            { "A lantern for every day, and gifts with each.", "每日一灯，日日有礼。" },
            "20#i_1218:1\n60#gold:50000\n120#i_1219:2\n200#i_1045:30\n300#i_1219:5",
            { { { "Adventure", "冒险" }, Kind::Tasks,
                  { { "visit", 1, 1, "gold:5000,i_1000:3", { "Days in the harbour: {}", "登录{}天" }, "Mission" },
                      { "clear user_copy", 2, 2, "i_1001:3,gold:3000", { "Stages cleared: {}", "通关{}次关卡" }, "CopySelectV2" },
                      { "mission", 1, 1, "spar:10,i_1002:1", { "Missions finished: {}", "完成{}个任务" }, "Mission" } } },
                { { "Growth", "成长" }, Kind::Tasks,
                    { { "strengthen equipment", 2, 2, "i_1012:5,gold:5000", { "Equipment strengthened: {} times", "强化装备{}次" },
                          "EquipSystem" },
                        { "spend gold", 5000, 10'000, "i_1022:5", { "Gold spent: {}", "消费{}金币" }, "EquipSystem" },
                        { "draw equipment", 1, 1, "i_1218:1", { "Equipment drawn: {}", "召唤装备{}次" }, "ChouCard#4" } } },
                { { "Pearls", "明珠" }, Kind::Recharges,
                    { { "recharge", 60, 0, "i_1218:2,gold:20000", { "Pearls bought today: {}", "今日充值{}明珠" }, "Charge" },
                        { "recharge ever", 120, 50, "i_1219:2,i_1045:10", { "Total pearls bought: {}", "累计充值{}明珠" }, "Charge" } } },
                { { "Offer", "特惠" }, Kind::Offer, {} } },
            { { 30, 60, "pf_1005:10", { "A captain's letter", "船长来信" }, { "Ten cards of one hero.", "同一武将的十张卡牌。" } },
                { 40, 100, "i_1219:1,i_1218:2", { "Three tickets", "三张召唤券" },
                    { "For whoever feels lucky today.", "送给今天手气好的人。" } },
                { 60, 120, "i_1003:10,i_1022:50", { "Potions and scrolls", "药水与卷轴" },
                    { "Your heroes learn faster.", "让武将学得更快。" } },
                { 80, 200, "pf_1007:10", { "A stranger's map", "陌生人的地图" }, { "Ten cards of one hero.", "同一武将的十张卡牌。" } },
                { 90, 180, "i_1045:40", { "A bag of feathers", "一袋羽毛" },
                    { "For long roads that you know already.", "熟悉的远路，瞬间走完。" } },
                { 100, 250, "i_1219:3,gold:100000", { "The harbour's savings", "港口积蓄" },
                    { "Nobody will miss them.", "没人会发现少了。" } },
                { 120, 300, "pf_1008:10", { "The last lantern", "最后一盏灯" }, { "Ten cards of one hero.", "同一武将的十张卡牌。" } } } },
        { PlanType::P18_SevenDaySmall, 3, { "Festival of Sails", "千帆节" },
            { "Three days of wind, and something to win on each.", "三日顺风，日日有奖。" }, "10#gold:20000\n40#i_1218:1\n80#i_1219:1",
            { { { "Sails", "扬帆" }, Kind::Tasks,
                { { "visit", 1, 1, "gold:3000", { "Days in the harbour: {}", "登录{}天" }, "Mission" },
                    { "clear user_copy", 1, 2, "i_1001:3", { "Stages cleared: {}", "通关{}次关卡" }, "CopySelectV2" },
                    { "spend spar", 20, 30, "i_1218:1", { "Pearls spent: {}", "消费{}明珠" }, "Exchange" } } } },
            {} },
    };
    return events;
}

/// Returns the tasks, boxes and offers of a plan.
const Event& EventOf(const json::object& plan)
{
    const auto found = std::ranges::find(Events(), PlanType(plan.at("type").to_number<int32_t>()), &Event::type);
    if (found == Events().end())
        throw server::Refusal({ "This event has changed.", "该活动已变更，请重新打开" });
    return *found;
}

// Returns the id of a page's row, which consists of the plan's id, the day and the page.
int64_t RowId(int64_t pid, size_t day, size_t page) { return pid * 100 + int64_t(day) * 10 + int64_t(page); }

// the type of offers in "base_plan_seven"; pieces for all players; pieces for each player
constexpr int32_t offerType = 29, stock = 200, limit = 2;
constexpr std::string_view boughtBefore = "bought before"; // key of the number of pearls that the player had bought before the event

/// Returns the type of a page, by which clients know whether it contains tasks, recharges or an offer.
int32_t TypeOf(Kind kind) { return kind == Kind::Offer ? offerType : kind == Kind::Recharges ? 1 : 3; }

/// Returns how many days of an event have begun.
size_t DaysOf(const Player& player, const Event& event, const json::object& plan)
{
    const int64_t begin = values::ParseInt(plan.at("time_s").as_string());
    return size_t(std::clamp<int64_t>((player.Now() - begin) / 86'400 + 1, 1, event.days));
}

/// Returns how often the player has done each action since the event began, and the states of the reward boxes under "boxes".
json::object& Counts(Player& player, int64_t pid) { return values::AsObject(player.Notes("sevenDays")[std::to_string(pid)]); }

/// Returns how often the player has done an action since the event began. "recharge ever" also includes pearls bought before it.
int64_t CountOf(Player& player, int64_t pid, std::string_view deed)
{
    const bool isEver = deed == "recharge ever";
    const json::value* count = isEver ? player.Record("user").if_contains("spartotal") : Counts(player, pid).if_contains(deed);
    return count ? count->to_number<int64_t>() : 0;
}

/// Returns whether the task counts all pearls that the player has ever bought.
bool IsAddedUp(const Goal& goal) { return std::string_view(goal.deed) == "recharge ever"; }

/// Returns the number that a task needs. Clients compare some tasks with all pearls that the player has ever bought, so those from before
/// the event are added to the goal.
int64_t NeedOf(Player& player, int64_t pid, const Goal& goal, size_t day)
{
    return goal.first + goal.more * int64_t(day - 1) + (IsAddedUp(goal) ? CountOf(player, pid, boughtBefore) : 0);
}

/// Writes a page as the client reads it: fields separated by '#', and a line for each task.
std::string PropertyOf(Player& player, int64_t pid, const Event& event, const Page& page, size_t day)
{
    if (page.kind == Kind::Offer) {
        const Offer& offer = event.offers.at(day - 1);
        return fmt::format("{}#{}#{}#{}#{}#{}", offer.price, offer.before, offer.award, server::Say(offer.title), stock, limit);
    }
    std::string lines;
    for (const Goal& goal : page.goals) {
        const int64_t need = NeedOf(player, pid, goal, day);
        lines += fmt::format("{}#{}#{}#{}{}\n", need, goal.award, fmt::format(fmt::runtime(server::Say(goal.title)), need), goal.view,
            IsAddedUp(goal) ? "#RMB" : "");
    }
    return lines;
}

/// Returns the player's record of a page, which is created if it is missing.
json::object& Progress(Player& player, int64_t sid, const Page& page)
{
    if (!player.HasRow("user_plan_seven", sid, "sid"))
        player.Add("user_plan_seven", { { "sid", sid }, { "type", TypeOf(page.kind) }, { "sum", "0" }, { "gets", "0" }, { "status", 0 } });
    return player.Row("user_plan_seven", sid, "sid");
}

/// Returns how much of a task is done. Recharges count only for the day on which they were made.
int64_t Done(Player& player, int64_t pid, size_t day, const Goal& goal)
{
    if (std::string_view(goal.deed) == "recharge")
        return CountOf(player, pid, fmt::format("recharge {}", day));
    return CountOf(player, pid, goal.deed);
}

/// Updates the progress of a page's tasks. Returns whether a prize can be claimed.
bool UpdatePage(Player& player, int64_t pid, size_t day, size_t number, const Page& page)
{
    json::object& row = Progress(player, RowId(pid, day, number), page);
    if (page.kind == Kind::Offer)
        return false;
    std::vector<std::string> states = values::SplitAll(row.at("gets").as_string()), sums;
    states.resize(page.goals.size(), "0");
    for (size_t i = 0; i < page.goals.size(); ++i) {
        const int64_t done = Done(player, pid, day, page.goals[i]), need = NeedOf(player, pid, page.goals[i], day);
        sums.push_back(std::to_string(std::min(done, need)));
        if (states[i] == "0" && done >= need)
            states[i] = "1"; // the prize can be claimed
    }
    row["gets"] = values::Join(states);
    row["sum"] = values::Join(sums);
    return std::ranges::find(states, "1") != states.end();
}

/// Updates the tasks of all days that have begun. Returns whether a prize can be claimed.
bool UpdatePages(Player& player, const json::object& plan)
{
    const Event& event = EventOf(plan);
    const int64_t pid = plan.at("id").to_number<int64_t>();
    bool isClaimable = false;
    for (size_t day = 1; day <= DaysOf(player, event, plan); ++day)
        for (size_t page = 0; page < event.pages.size(); ++page)
            isClaimable |= UpdatePage(player, pid, day, page + 1, event.pages[page]);
    return isClaimable;
}

/// Returns the pages of all days that have begun, as clients read them.
json::array RowsOf(Player& player, const json::object& plan)
{
    const Event& event = EventOf(plan);
    const int64_t pid = plan.at("id").to_number<int64_t>();
    json::array rows;
    for (size_t day = 1; day <= DaysOf(player, event, plan); ++day) {
        for (size_t i = 0; i < event.pages.size(); ++i) {
            const Page& page = event.pages[i];
            const bool isOffer = page.kind == Kind::Offer;
            rows.push_back({ { "id", RowId(pid, day, i + 1) }, { "days", int64_t(day) }, { "paging", int64_t(i) + 1 },
                { "property", PropertyOf(player, pid, event, page, day) }, { "name", server::Say(page.name) },
                { "type", TypeOf(page.kind) }, { "info", isOffer ? server::Say(event.offers[day - 1].info) : "" }, { "pid", pid },
                { "istoday", "false" } });
        }
    }
    return rows;
}

// ---- Reward boxes ----

/// Returns the player's points: ten for each claimed task, and one for each hour.
int64_t PointsOf(Player& player, const json::object& plan)
{
    constexpr int64_t ofTask = 10, hour = 3600;
    const int64_t pid = plan.at("id").to_number<int64_t>(), begin = values::ParseInt(plan.at("time_s").as_string()),
                  end = values::ParseInt(plan.at("time_e").as_string());
    return CountOf(player, pid, "claimed") * ofTask + (std::min(player.Now(), end) - begin) / hour;
}

/// Returns the state of each box: "0" for too few points, "1" if it can be claimed, "2" if it has been claimed.
std::vector<std::string> BoxStates(Player& player, const json::object& plan)
{
    const std::vector<std::string> boxes = values::Split(EventOf(plan).boxes, '\n');
    std::vector<std::string> states = values::SplitAll(values::TextIn(Counts(player, plan.at("id").to_number<int64_t>()), "boxes"));
    states.resize(boxes.size(), "0");
    for (size_t i = 0; i < boxes.size(); ++i)
        if (states[i] != "2") // not collected yet
            states[i] = PointsOf(player, plan) >= values::ParseInt(values::Entry(boxes[i], 0, '#')) ? "1" : "0";
    return states;
}

/// Returns the key under which the sales of an offer are counted. Each player has an event of their own; events that began on the same day
/// have the same offers and share their stock.
std::string SalesKey(const json::object& plan, int64_t sid)
{
    return fmt::format("{} {}", sid, std::string_view(plan.at("time_s").as_string()));
}

/// Returns how many pieces of an offer this player has bought.
int64_t Bought(const Player& player, int64_t sid)
{
    return values::ParseInt(player.Row("user_plan_seven", sid, "sid").at("sum").as_string());
}

/// Returns how many pieces of an offer are shown as sold. What this player may still buy is never counted as sold, since somebody with a
/// hundred accounts could buy up the stock.
int64_t Sold(Player& player, const json::object& plan, int64_t sid)
{
    const int64_t sold = values::LongIn(player.Shared("sevenSales"), SalesKey(plan, sid));
    return std::min(sold, stock - std::max<int64_t>(0, limit - Bought(player, sid)));
}

// ---- Requests ----

/// Sends all that the event's screen shows: pages, progress, numbers of sold offers, and boxes.
json::object Open(Player& player, const json::object& params)
{
    const json::object plan = server::PlanRow(player, params.at("pid").to_number<int64_t>());
    const int64_t pid = plan.at("id").to_number<int64_t>();
    UpdatePages(player, plan);
    json::array pages = RowsOf(player, plan), sales, progress;
    for (const json::value& row : pages) {
        const int64_t sid = row.at("id").to_number<int64_t>();
        progress.push_back(player.Row("user_plan_seven", sid, "sid"));
        if (row.at("type") != offerType)
            continue;
        sales.push_back({ { "id", sid }, { "sid", sid }, { "days", row.at("days") }, { "cur", Sold(player, plan, sid) } });
    }
    return { { "base_plan_seven", std::move(pages) }, { "user_plan_seven", std::move(progress) },
        { "user_plan_seven_shop", std::move(sales) },
        { "user_plan_seven_box",
            { { "id", pid }, { "uid", player.Uid() }, { "pid", pid }, { "num", PointsOf(player, plan) },
                { "gets", values::Join(BoxStates(player, plan)) } } } };
}

/// Sells one piece of an offer. Also deletes the sales of events that are long over.
json::object Buy(Player& player, const json::object& plan, json::object& row, const Offer& offer)
{
    const int64_t sid = row.at("sid").to_number<int64_t>(), bought = Bought(player, sid);
    if (bought >= limit)
        throw server::Refusal({ "There is nothing left.", "已售罄" });
    player.Take(fmt::format("spar:{}", offer.price));
    json::object& sales = player.Shared("sevenSales");
    for (auto old = sales.begin(); old != sales.end();) {
        const auto begun = values::Entry(old->key(), 1, ' '); // keys from versions before 2026-12-29 have no start time
        old = begun.empty() || values::ParseInt(begun) + 10 * 86'400 < player.Now() ? sales.erase(old) : std::next(old);
    }
    const std::string key = SalesKey(plan, sid);
    sales[key] = values::LongIn(sales, key) + 1;
    row["sum"] = std::to_string(bought + 1);
    return { { "addWards", player.Give(offer.award) } };
}

/// Claims the prize of a task, or buys the page's offer. The id of a page is plan * 100 + day * 10 + number of the page.
json::object Claim(Player& player, const json::object& params)
{
    const int64_t sid = params.at("id").to_number<int64_t>();
    const json::object plan = server::PlanRow(player, sid / 100);
    const Event& event = EventOf(plan);
    const size_t day = size_t(sid / 10 % 10), number = size_t(sid % 10), index = params.at("index").to_number<size_t>();
    if (day < 1 || day > DaysOf(player, event, plan) || number < 1 || number > event.pages.size())
        throw server::Refusal({ "This day hasn't begun yet.", "这一天还没到" });
    UpdatePages(player, plan);
    const Page& page = event.pages[number - 1];
    json::object& row = Progress(player, sid, page);
    if (page.kind == Kind::Offer)
        return Buy(player, plan, row, event.offers.at(day - 1));
    std::vector<std::string> states = values::SplitAll(row.at("gets").as_string());
    if (index >= states.size() || states[index] != "1")
        throw server::Refusal({ "There is nothing to collect here.", "没有可领取的奖励" });
    states[index] = "2";
    row["gets"] = values::Join(states);
    json::object& counts = Counts(player, sid / 100);
    counts["claimed"] = CountOf(player, sid / 100, "claimed") + 1;
    const std::string awards = player.Give(page.goals[index].award);
    return { { "addWards", awards }, { "show_awards", awards } };
}

/// Claims the prize of a box. Its state is "1" if that is possible, and "2" afterwards. Each line of `boxes` is "points#award".
json::object ClaimBox(Player& player, const json::object& params)
{
    const json::object plan = server::PlanRow(player, params.at("id").to_number<int64_t>());
    std::vector<std::string> states = BoxStates(player, plan);
    const size_t index = params.at("index").to_number<size_t>();
    if (index >= states.size() || states[index] != "1")
        throw server::Refusal({ "There is nothing to collect here.", "没有可领取的奖励" });
    states[index] = "2";
    Counts(player, plan.at("id").to_number<int64_t>())["boxes"] = values::Join(states);
    const std::vector<std::string> boxes = values::Split(EventOf(plan).boxes, '\n');
    return { { "addWards", player.Give(values::Entry(boxes[index], 1, '#')) } };
}

const server::Answers answers { { "PlanSevenAct.open", "pid number", Open }, { "PlanSevenAct.getAward", "id number, index number", Claim },
    { "PlanSevenAct.getFlockAward", "id number, index number", ClaimBox } };

// ---- The plans ----

/// Called when an event is over: sends prizes that weren't claimed by letter, and deletes the records. Players who haven't done any task
/// get no boxes.
void End(Player& player, json::object& plan, json::object&)
{
    const Event& event = EventOf(plan);
    const int64_t pid = plan.at("id").to_number<int64_t>();
    std::vector<std::string> prizes;
    UpdatePages(player, plan);
    for (size_t day = 1; day <= DaysOf(player, event, plan); ++day)
        for (size_t page = 0; page < event.pages.size(); ++page) {
            const std::vector<std::string> states
                = values::SplitAll(player.Row("user_plan_seven", RowId(pid, day, page + 1), "sid").at("gets").as_string());
            for (size_t i = 0; i < event.pages[page].goals.size(); ++i)
                if (states[i] == "1") // can be collected
                    prizes.emplace_back(event.pages[page].goals[i].award);
        }
    Counts(player, pid)["claimed"] = CountOf(player, pid, "claimed") + std::ssize(prizes); // these tasks fill the boxes, too
    const std::vector<std::string> states = BoxStates(player, plan), boxes = values::Split(event.boxes, '\n');
    for (size_t i = 0; i < boxes.size(); ++i)
        if (states[i] == "1" && CountOf(player, pid, "claimed") > 0)
            prizes.emplace_back(values::Entry(boxes[i], 1, '#'));
    server::SendUnclaimed(player, event.name, values::Join(prizes));
    const auto isOfPlan = [pid](const json::value& row) { return row.at("sid").to_number<int64_t>() / 100 == pid; };
    values::EraseIf(player.Rows("user_plan_seven"), isOfPlan);
    player.Notes("sevenDays").erase(std::to_string(pid));
}

/// Registers a kind of plan for each event.
struct Registered {
    Registered()
    {
        for (const Event& event : Events())
            kinds.push_back({ event.type,
                { .days = event.days,
                    .name = event.name,
                    .info = event.info,
                    .begin =
                        [&event](Player& player, json::object& plan, json::object& record) {
                            plan["red"] = true;
                            record["property"] = event.boxes;
                            json::object& counts = Counts(player, plan.at("id").to_number<int64_t>());
                            counts["visit"] = player.CameToday() ? 1 : 0;
                            counts["visited"] = player.CameToday() ? player.DayZero() : 0;
                            counts[boughtBefore] = player.Has("spartotal");
                        },
                    .update =
                        [](Player& player, json::object& plan, json::object&) {
                            const std::vector<std::string> boxes = BoxStates(player, plan);
                            const bool hasBox = std::ranges::find(boxes, "1") != boxes.end();
                            plan["status"] = UpdatePages(player, plan) || hasBox ? 1 : 0;
                        },
                    .end = End } });
    }
    std::vector<server::PlanKind> kinds;
} const registered;

/// Counts an action of the player for all running events.
void Count(Player& player, std::string_view deed, int64_t count)
{
    for (const Event& event : Events()) {
        const json::object* record = server::RunningRecord(player, event.type);
        if (!record)
            continue;
        const int64_t pid = record->at("pid").to_number<int64_t>();
        const json::value today = player.DayZero(); // a visit counts once a day, even if the event began during that visit
        if (deed == "visit" && std::exchange(Counts(player, pid)["visited"], today) == today)
            continue;
        const std::string key
            = deed == "recharge" ? fmt::format("recharge {}", DaysOf(player, event, server::PlanRow(player, pid))) : std::string(deed);
        Counts(player, pid)[key] = CountOf(player, pid, key) + count;
    }
}

const server::Watch deeds("", [](Player& player, const server::Deed& deed) {
    constexpr std::array<std::string_view, 7> counted { "clear user_copy", "mission", "strengthen equipment", "draw equipment",
        "spend gold", "spend spar", "recharge" };
    if (std::ranges::find(counted, deed.name) != counted.end())
        Count(player, deed.name, deed.count);
    else if (deed.name == "Mission.GetMissionDailyAward") // these also count, because experienced players have no other missions left
        Count(player, "mission", deed.count);
});

/// Adds the end of the large event to the login reply, so that the client can show its red dot before its screen is opened.
const server::Greeting end([](Player& player, json::object& reply) {
    if (const json::object* record = server::RunningRecord(player, PlanType::P16_SevenDay)) {
        reply["sevenActEndTime"] = record->at("ET");
        reply["sevenActAwardTime"] = record->at("ET");
    }
});

const server::Watch visits("visit", [](Player& player, const server::Deed&) { Count(player, "visit", 1); });

}
