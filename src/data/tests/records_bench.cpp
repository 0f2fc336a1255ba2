#include "data/base/recordlist.h"
#include "data/dungeons/records.h"
#include "data/equipment/records.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/records.h"
#include "data/missions/records.h"

#include <benchmark/benchmark.h>

namespace {

/// Returns about 1 MB of the rows that make up most of a login reply.
std::string LoginReply()
{
    json::object reply;
    const auto add = [&](std::string_view key, int count, std::string_view row) {
        json::array rows;
        for (int i = 1; i <= count; ++i) {
            rows.push_back(json::parse(row));
            rows.back().as_object()["id"] = i;
        }
        reply[key] = std::move(rows);
    };
    add("user_equip", 2500, R"({"id":1,"uid":100021,"eid":"1204","lv":15,"energy":120,"rank":2,"position":0,"gem":"5012,1,0","exp":340,
        "riselv":0,"skillLv":1,"evolv":2,"growth":"2,150,0|9,30,1","growthnew":""})");
    add("user_item", 5000, R"({"id":1,"uid":100021,"iid":1001,"num":25})");
    add("user_gem", 3000, R"({"id":1,"uid":100021,"gid":5012,"num":3})");
    add("user_copy", 1500, R"({"id":1,"uid":100021,"copyID":1012,"chapter":3,"copyType":1,"share":"0,0","isPass":1,"isFirst":0,"num":3,
        "resetNum":0,"score":1200,"starMissionStatus":"1,1,0"})");
    add("user_mission", 1000, R"({"id":1,"uid":100021,"mid":1012,"progress":3,"status":1,"isReceive":true})");
    return json::serialize(reply);
}

const std::string& Login()
{
    static const std::string text = LoginReply();
    return text;
}

}

static void LoginReplyParsed(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(json::parse(Login()));
    state.SetBytesProcessed(int64_t(state.iterations()) * Login().size());
}
BENCHMARK(LoginReplyParsed);

/// Should take at most twice as long as `LoginReplyParsed`.
static void LoginReplyToRecords(benchmark::State& state)
{
    for (auto _ : state) {
        const json::value reply = json::parse(Login());
        RecordList<User_equip> equips;
        RecordList<User_item> items;
        RecordList<User_gem> gems;
        RecordList<User_copy> stages;
        RecordList<User_mission> missions;
        equips.Load(reply.at("user_equip"));
        items.Load(reply.at("user_item"));
        gems.Load(reply.at("user_gem"));
        stages.Load(reply.at("user_copy"));
        missions.Load(reply.at("user_mission"));
        benchmark::DoNotOptimize(missions.size());
    }
    state.SetBytesProcessed(int64_t(state.iterations()) * Login().size());
}
BENCHMARK(LoginReplyToRecords);
