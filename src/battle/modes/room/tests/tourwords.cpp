#include "battle/flow/gameinfo.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/net/playerkeys.h"
#include "data/base/rows.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/pet.h"
#include "data/records/user.h"
#include "data/tables/challenges.h"
#include "features/heroes/model/petport.h"
#include "platform/room/rooms.h"
#include "testing/run.h"

// Words for battles in rooms.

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

/// A room of one's own, with robots in all other places.
void EnterRoom(Run&, const Args& args)
{
    struct Kind {
        const char* name;
        int32_t players, mates; // of one's own camp, the player included
        size_t heroes;
        int32_t score;
    };
    constexpr Kind kinds[] { { "1v1", 2, 1, 1, 1 }, { "1v1_3P", 2, 1, 3, 3 }, { "3v3", 6, 3, 1, 10 }, { "PvE", 3, 3, 1, 99999 } };
    const auto kind = std::ranges::find(kinds, args[0], &Kind::name);
    if (kind == std::end(kinds))
        throw std::runtime_error("there is no such room: " + args[0]);
    Rooms& rooms = TheWorld().Get<Rooms>();
    PetPort::Heroes own = DataPort::pet->GetUserPetsForFight();
    own.resize(std::min(own.size(), kind->heroes));
    rooms.PlayOffline();
    rooms.Me()->user = std::to_string(DataPort::user->data->uid);
    rooms.SetPlayer(M::Network::PlayerKeys { DataPort::user->data->uid, DataPort::user->data->name, own }.ToKeys());
    rooms.Create("", { { .places = uint8_t(kind->players) } });
    rooms.SetRoom({ { "nr1", args[0] }, { "nr9", "PVP_1V1_PaiWei" }, { "nr10", kind->score }, { "nr11", kind->score } });
    GameInfo::netUserPet = { { 1, own } };
    for (int32_t number = 2; number <= kind->players; ++number) {
        const PetPort::Heroes team = RobotTeam(kind->heroes);
        const int32_t camp = number > kind->mates, station = number - camp * kind->mates;
        const room::Keys keys = M::Network::PlayerKeys { 200'000 + number, "Corvo", team, camp, station, true }.ToKeys();
        rooms.AddLocal(New<room::Player>(room::Player { number, std::to_string(200'000 + number), "Corvo", keys }));
        GameInfo::netUserPet[number] = team;
    }
    GameInfo::LoadNetBattleScene(args[0] == "PvE" ? Rows<Base_teamboss>().All().front() : nullptr);
}

const tour::Words words {
    { "room KIND", "begins a battle in a room of one's own, with robots: 1v1, 1v1_3P, 3v3 or PvE", EnterRoom },
    { "fighting [SECONDS]", "until the battle goes on",
        [](Run& run, const Args& args) {
            run.Until(
                [] { return InGameManager::IsValid() && InGameManager::I()->states.CurrentStateNo() == InGameManager::State::INBATTLE; },
                args.Number(0, 30), [] { return std::string("no battle goes on"); });
        } },
};

}
