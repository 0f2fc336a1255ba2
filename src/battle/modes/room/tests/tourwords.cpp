#include "battle/flow/gameinfo.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/modes/room/roombattle.h"
#include "battle/net/basenetconnection.h"
#include "battle/net/roomteam.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/scenes.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/rooms/roomplayer.h"
#include "data/skills/records.h"
#include "data/team-boss/teambosses.h"
#include "net/socketcontroller.h"
#include "platform/room/rooms.h"
#include "servers/game.h"
#include "testing/players.h"

#include <boost/asio/buffer.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/udp.hpp>

// Commands of tours for battles in rooms.

using namespace M::Battle;

namespace {

using tour::Args;
using tour::Run;

PetPort::Heroes RobotTeam(size_t count)
{
    PetPort::Heroes team;
    for (size_t i = 0; i < count; ++i) {
        const auto hero = team.emplace_back(New<User_pet>());
        hero->pid = 1002 + 3 * int32_t(i);
        hero->uid = 200'001;
        hero->lv = DataPort::user->Lv();
        hero->isRobot = true;
        hero->setUserName("Corvo");
    }
    return team;
}

room::Keys TeamKeys(const PetPort::Heroes& heroes, int32_t camp, int32_t station)
{
    return RoomPlayer::Join(
        { { { ConstUtility::NETPLAYERCAMP, camp }, { ConstUtility::NETPLAYERPOSITION, station } }, RoomPlayer::Heroes(heroes) });
}

room::Keys OwnKeys(const PetPort::Heroes& heroes)
{
    const User& me = *DataPort::user->data;
    return RoomPlayer::Join({ TeamKeys(heroes, 0, 1), RoomPlayer::Flags(false), RoomPlayer::Person(me.uid, me.name) });
}

/// Creates an offline room with robots in all other places, and starts its battle.
void EnterRoom(Run& run, const Args& args)
{
    struct Kind {
        const char* name;
        int32_t players, mates; // `mates`: the players on the player's side, including the player
        size_t heroes;
        int32_t score;
        const char* way; // the kind of battle in the keys of the room
    };
    constexpr Kind kinds[] { { "1v1", 2, 1, 1, 1, "1v1" }, { "pairs", 4, 2, 1, 2, "1v1" }, { "teams", 6, 3, 1, 3, "1v1" },
        { "1v1_3P", 2, 1, 3, 3, "1v1_3P" }, { "3v3", 6, 3, 1, 10, "3v3" }, { "war", 2, 1, 1, 10, "3v3" },
        { "PvE", 3, 3, 1, 99999, "PvE" } };
    const auto kind = std::ranges::find(kinds, args[0], &Kind::name);
    if (kind == std::end(kinds))
        throw std::runtime_error("there is no such room: " + args[0]);
    Rooms& rooms = TheWorld().Get<Rooms>();
    PetPort::Heroes own = DataPort::pet->GetUserPetsForFight();
    own.resize(std::min(own.size(), kind->heroes));
    rooms.PlayOffline();
    rooms.Me()->user = std::to_string(DataPort::user->data->uid);
    rooms.SetPlayer(OwnKeys(own));
    rooms.Create("", { { .places = uint8_t(kind->players) } });
    rooms.SetRoom({ { "nr1", kind->way }, { "nr9", "PVP_1V1_PaiWei" }, { "nr10", kind->score }, { "nr11", kind->score } });
    GameInfo::netUserPet = { { 1, own } };
    for (int32_t number = 2; number <= kind->players; ++number) {
        const PetPort::Heroes team
            = args.size() > 1 ? tour::Equals(run, kind->heroes, size_t(args.Number(1) + number - 2)) : RobotTeam(kind->heroes);
        const int32_t camp = number > kind->mates, station = number - camp * kind->mates;
        rooms.AddLocal(RoomPlayer::Robot(number, 200'000 + number, "Corvo", TeamKeys(team, camp, station)));
        GameInfo::netUserPet[number] = team;
    }
    server::Player& player = run.TheClient().game.Find(run.Account());
    const int64_t guild = player.Has("gid");
    GameInfo::LoadNetBattleScene(args[0] == "PvE" ? TeamBosses::OfType(1) : nullptr,
        kind->way == std::string_view("3v3")
            ? json::object { { "gid1", guild }, { "gid2", guild + 1 }, { "city", player.Record("user_guild_fight_period")["city"] } }
            : json::object());
}

/// Meets other players in a room, without a screen. The tours of all of them must name the same kind.
class Meeting : public M::Network::BaseNetConnection {
public:
    std::string kind;
    size_t players = 2;
    std::vector<int32_t> heroes; // ids of the heroes; if empty, those of the line-up
    Ptr<Base_teamboss> boss = TeamBosses::OfType(1);

private:
    room::Lobby typedLobby() const override { return { M::Battle::RoomBattleKind::Of(std::string_view(kind)).lobby }; }
    void OnCreate() override
    {
        View()->Id(ConstUtility::NETROOMMASTERVIEWID);
        RoomBattle::ListenToServer();
        RoomBattle::OnServerCall().Add(*this, &Meeting::Begin);
    }
    void SetRoomnetPlayerInfo() override
    {
        PetPort::Heroes own = heroes.empty() ? DataPort::pet->GetUserPetsForFight() : PetPort::Heroes();
        for (const int32_t hero : heroes)
            own.push_back(DataPort::pet->GetUserPetPID(hero));
        own.resize(kind == "1v1_3P" ? std::min<size_t>(own.size(), 3) : 1);
        rooms.SetPlayer(OwnKeys(own));
    }
    void OnLobbyJoined() override
    {
        room::Plan plan;
        plan.options = { .places = uint8_t(players + 1), .keepsAway = 60'000 };
        plan.keys = { { "nr1", kind }, { "nr8", std::to_string(boss->id) }, { "nr9", "PVP_1V1_PaiWei" } };
        plan.expected = { ConstUtility::MASTERUID };
        rooms.JoinOrCreate("meeting " + kind, plan);
    }
    void OnAfterFrame() override
    {
        BaseNetConnection::OnAfterFrame();
        // makes members of the same guild fight on the same side
        if (rooms.Members().size() == players && !rooms.Me()->keys.Has(RoomTeam::Key)) {
            std::vector<std::string> all;
            std::ranges::transform(rooms.Members(), std::back_inserter(all), &room::Player::user);
            rooms.SetPlayer({ { RoomTeam::Key, all } });
        }
        if (rooms.IsInRoom() && rooms.IsMaster() && !starting_.Running() && rooms.Members().size() == players)
            CallBattleServer(false);
    }
    void Begin() { starting_ = Start(Fetch()); }
    Routine Fetch()
    {
        const auto fetched = New<Fetched>();
        const auto begun = New<bool>(false);
        GameInfo::netUserPet.clear();
        auto players = Others();
        players.push_back(rooms.Me());
        co_await FetchHeroes(fetched, std::move(players), 0);
        co_await M_Utility::WaitWhileRoomnetPlayer("np28", /*ready=*/true, /*notReady=*/false, 30);
        const json::object guilds { { "gid1", DataPort::user->data->gid }, { "gid2", 2 }, { "city", 1 } };
        co_await RoomBattle::Load(kind == "PvE" ? boss : nullptr, guilds, begun);
    }

    RoutineHandle starting_;
};

/// Simulates the device of a player that stops in the countdown, while all others wait for it.
class Dawdler : public Component {
public:
    double seconds = 0;

private:
    void OnAfterFrame() override // runs before the messages of this frame are sent
    {
        constexpr const char* flag = ConstUtility::NETPLAYERISINCOUNTDOWN;
        if (due_ < 0 && M_Utility::GetNetPlayerProperties(flag, false))
            due_ = world.clock.RealNow() + seconds;
        if (due_ >= 0)
            M_Utility::SetNetPlayerProperties({ { flag, world.clock.RealNow() > due_ } });
        if (due_ >= 0 && world.clock.RealNow() > due_)
            object->Destroy();
    }

    double due_ = -1;
};

}

DESCRIBE(Meeting, kind)
DESCRIBE(Dawdler)

namespace {

void Meet(Run& run, const Args& args)
{
    const Ref<GameObject> object = run.TheClient().world.Create("Meeting", nullptr, Born::Inactive);
    const Ref<Meeting> meeting = object->Add<Meeting>();
    meeting->kind = args[0];
    meeting->players = size_t(args.Number(1, 2));
    meeting->heroes = args.size() > 2 ? values::Numbers(args[2]) : std::vector<int32_t>();
    if (args.size() > 3)
        meeting->boss = Rows<Base_teamboss>().Find(int32_t(args.Number(3)));
    object->Active(true);
}

void AwaitState(Run& run, const Args& args, InGameManager::State state)
{
    run.Until([state] { return InGameManager::IsValid() && InGameManager::I()->states.CurrentStateNo() == state; }, args.Number(0, 30),
        [] { return std::string("no battle has come so far"); });
}

void AwaitRound(Run& run, const Args& args)
{
    const auto isThere = [&] {
        const Ref<NetInGameManager> battle = NetInGameManager::I();
        return battle && battle->battleRound == int32_t(args.Number(0)) && battle->player && !battle->player->IsDied()
            && battle->player->object->ActiveInScene() && battle->states.CurrentStateNo() == InGameManager::State::INBATTLE;
    };
    for (const double until = run.TheClient().world.clock.Now() + args.Number(1, 60); !isThere();) {
        if (run.TheClient().world.clock.Now() > until || GameInfo::isFightEnd())
            throw std::runtime_error("the hero doesn't stand in that round");
        run.Do({ "fight", "0.3" });
    }
}

/// Test requests that change the player's heroes on the game server. "Testing.weaken" makes them easy to kill: they get the first level and
/// lose their equipment.
const server::Answers weakness { { "Testing.weaken", "",
                                     [](server::Player& player, const json::object&) -> json::object {
                                         for (json::value& hero : player.Rows("user_pet"))
                                             hero.as_object()["lv"] = 1;
                                         player.Rows("user_equip").clear();
                                         return {};
                                     } },
    { "Testing.heroes", "heroes numbers", [](server::Player& player, const json::object& params) -> json::object {
         for (const int32_t hero : values::Numbers(params.at("heroes").as_string())) {
             if (player.Has(fmt::format("p_{}", hero)) == 0)
                 player.Give(fmt::format("p_{}:1", hero));
             json::object& row = player.Row("user_pet", hero, "pid");
             row["lv"] = player.Has("lv");
             row["grow"] = 5;
             std::string learnt; // marks all skills as learnt
             for (const std::string& career : values::Split(row["skillnormal"].as_string(), '|')) {
                 const size_t colon = career.find(':'), places = career.find('#');
                 const auto count = 1 + std::ranges::count(career.substr(0, places), ',');
                 learnt += (learnt.empty() ? "" : "|") + career.substr(0, colon + 1);
                 for (int32_t i = 0; i < count; ++i)
                     learnt += i > 0 ? ",10" : "10";
                 learnt += "#";
                 for (int32_t i = 0; i < count; ++i)
                     learnt += fmt::format("{}{}", i > 0 ? "," : "", i);
             }
             row["skillnormal"] = learnt;
         }
         return {};
     } } };

const tour::Words words {
    { "weaken", "the player's heroes begin anew",
        [](Run& run, const Args&) {
            SocketController::api("Testing.weaken");
            run.TheClient().Pass(1);
        } },
    { "bring HEROES", "those heroes come to the player, as strong as the others and with all skills",
        [](Run& run, const Args& args) {
            SocketController::api("Testing.heroes", { { "heroes", args[0] } });
            run.TheClient().Pass(1);
        } },
    { "meet KIND [PLAYERS] [HEROES] [BOSS]",
        "waits in a room until so many are there who said the same, and begins; on servers that others can join", Meet },
    { "room KIND [PLACE]",
        "begins a battle in a room of one's own, with robots: 1v1, pairs or teams of the Hall of Glory, 1v1_3P, 3v3, war (of guilds, one a side) or PvE; with a place "
        "of the line-up they are as strong as the player, and the first is that hero",
        EnterRoom },
    { "buff ID", "the hero gets that buff",
        [](Run&, const Args& args) {
            InGameManager::I()->player->buff->AddBuff(M::Buff::SourceType::Scene, User_skill_buff(1, int32_t(args.Number(0))));
        } },
    { "quits NUMBER", "that player of the room gives up, while the master's call that brings the hero back is on its way",
        [](Run& run, const Args& args) {
            Rooms& rooms = run.TheClient().world.Get<Rooms>();
            NetInGameManager& battle = *NetInGameManager::I();
            const Ptr<room::Player> player = rooms.Find(int32_t(args.Number(0)));
            const Ref<M::Battle::Player> hero = battle.HeroesOf(player->number).front();
            rooms.DropLocal(player->number);
            static_cast<RoomListener&>(battle).OnPlayerLeft(player);
            battle.RumqRPC_ResurrectionPlayer(player->number, hero->View()->Id(), 100);
            if (hero->object->Active())
                throw std::runtime_error("the hero of whoever has left stands there");
        } },
    { "vanish", "the player's client says that its hero isn't on the field",
        [](Run&, const Args&) {
            NetInGameManager& battle = *NetInGameManager::I();
            battle.View()->Call(To::All, "RumqRPC_SetPlayerScenodeActive", battle.player->View()->Id(), false);
        } },
    { "undying", "the player's client asks that fallen heroes of the player live again; the tour fails if one does",
        [](Run&, const Args&) {
            NetInGameManager& battle = *NetInGameManager::I();
            battle.object->Start([](NetInGameManager& battle) -> Routine {
                constexpr uint8_t free = 1;
                for (;; co_await NextFrame()) {
                    const auto fallen = std::ranges::find_if(battle.players, [](const Ref<Player>& hero) { return hero->IsDied(); });
                    if (fallen == battle.players.end())
                        continue;
                    const Ref<Player> hero = *fallen;
                    battle.View()->Call(To::Master, "RumqRPC_ResurrectionPlayer", 0, DataPort::user->data->uid,
                        NetInGameManager::MyNumber(), hero->View()->Id(), free);
                    co_await Seconds(0.5);
                    if (hero && !hero->IsDied())
                        throw std::runtime_error("a fallen hero lives again");
                }
            }(battle));
        } },
    { "wavering", "the player's client says to be ready for a battle, and takes it back",
        [](Run& run, const Args&) {
            const Ref<GameObject> object = run.TheClient().world.Create("wavering");
            KeepOnLoad(*object);
            for (const char* flag : { ConstUtility::NETPLAYERISINITREADY, ConstUtility::NETPLAYERISINCOUNTDOWN })
                object->Start([](std::string flag) -> Routine {
                    co_await Until([flag] { return M_Utility::GetNetPlayerProperties(flag, false); });
                    co_await Seconds(0.3);
                    M_Utility::SetNetPlayerProperties({ { flag, false } });
                }(flag));
        } },
    { "dawdle SECONDS", "the player holds up the next countdown for so long",
        [](Run& run, const Args& args) {
            const Ref<GameObject> object = run.TheClient().world.Create("dawdler");
            KeepOnLoad(*object);
            object->Add<Dawdler>()->seconds = args.Number(0);
        } },
    { "called [SECONDS]", "until a battle server has called the players of the room",
        [](Run& run, const Args& args) {
            const auto isLed = [&rooms = run.TheClient().world.Get<Rooms>()] {
                return rooms.Master() && rooms.Master()->user == room::BattleServerUser;
            };
            run.Until(isLed, args.Number(0, 60), [] { return "no battle server has come"; });
        } },
    { "counting [SECONDS]", "until the battle's players wait for each other before they fight",
        [](Run& run, const Args& args) { AwaitState(run, args, InGameManager::State::STARTGAMECOUNTDOWN); } },
    { "begun", "the tour fails if the battle server still keeps all others from fighting",
        [](Run& run, const Args&) {
            const Ptr<room::Player> server = run.TheClient().world.Get<Rooms>().Master();
            if (!M_Utility::GetNetPlayerProperties(server, ConstUtility::NETPLAYERISINCOUNTDOWN, false))
                throw std::runtime_error("the player stands in a fight that hasn't begun");
        } },
    { "justbegun SECONDS", "the tour fails if the battle has gone on for longer",
        [](Run&, const Args& args) {
            if (const float passed = InGameManager::I()->GameRunTime; passed > float(args.Number(0)))
                throw std::runtime_error(fmt::format("it has gone on for {} seconds", passed));
        } },
    { "silent SECONDS", "nothing comes or goes on the way to the room server, though all sockets stay open; where the way can do that",
        [](Run& run, const Args& args) {
            boost::asio::io_context queue;
            const uint16_t port = uint16_t(GlobalData::I()->roomnetPort());
            boost::asio::ip::udp::socket(queue, boost::asio::ip::udp::v4())
                .send_to(boost::asio::buffer("silent " + args[0]), { boost::asio::ip::address_v4::loopback(), port });
            run.TheClient().Pass(args.Number(0));
        } },
    { "round NUMBER [SECONDS]", "fights until that round goes on, and the player's hero stands in it", AwaitRound },
    { "cut", "the line to the room service breaks",
        [](Run& run, const Args&) { run.TheClient().world.Get<Rooms>().Disconnect(Leaving::ToComeBack); } },
    { "slow SECONDS", "the device draws four pictures a second for so long",
        [](Run& run, const Args& args) { run.TheClient().Pass(args.Number(0), 0.25); } },
    { "fighting [SECONDS]", "until the battle goes on",
        [](Run& run, const Args& args) { AwaitState(run, args, InGameManager::State::INBATTLE); } },
};

}
