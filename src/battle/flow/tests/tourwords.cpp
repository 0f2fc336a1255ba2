#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"

#include "battle/fighter/moves/moveinfo.h"
#include "battle/input/ingamecharactercontrolmanager.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/towerport.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "platform/vectors.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "servers/fights.h"
#include "testing/run.h"

// Commands of tours for fights.

using namespace M::Battle;

namespace {

using tour::Args;
using tour::Run;

std::string Line(const Character& fighter)
{
    const glm::vec3 at = fighter.transform->WorldPosition();
    return fmt::format("\n  {} at {:.1f} {:.1f} {:.1f}, life {:.0f} of {:.0f}{}{}{}", fighter.LogName(), at.x, at.y, at.z,
        fighter.CurrentLifePoints(), fighter.LifePoints(), fighter.object->Active() ? "" : ", not there",
        fighter.isActivated() ? "" : ", waits", fighter.currentMove() ? ", " + fighter.currentMoveName() : "");
}

std::string Standing()
{
    if (!InGameManager::IsValid())
        return "there is no battle";
    const InGameManager& battle = *InGameManager::I();
    std::string fighters;
    for (const Ref<Character>& fighter : battle.allList) {
        if (fighter && fighter->characterInfo)
            fighters += Line(*fighter);
    }
    return fmt::format("after {:.1f} s:{}", battle.GameRunTime, fighters);
}

InGameManager& TheBattle()
{
    if (!InGameManager::IsValid() || !InGameManager::I()->player)
        throw std::runtime_error("there is no battle");
    return *InGameManager::I();
}

/// Makes the heroes of another player the team with the number `actor`. Returns that player's user id.
int32_t MakeTeam(Run& run, const std::string& name, int32_t actor)
{
    constexpr size_t most = 3;
    const server::Player& other = run.TheClient().game.Named(name);
    FightStartTypeVo::Heroes& team = GameInfo::netUserPet[actor] = FightPlayerVO(other.Card()).listUserPets;
    team.resize(std::min(team.size(), most));
    return other.Uid();
}

template <class Start>
void AgainstBoss(int32_t boss)
{
    const auto start = New<Start>();
    start->battleData = "Chapter_GuildBoss";
    start->battleLv = DataPort::user->Lv();
    start->jsonData = fmt::format(R"({{"1":[{{"id":{},"amount":1}}],"s1":{{"last":1}}}})", boss == 1 ? 2102 : boss);
    start->time = 60;
    if constexpr (std::derived_from<Start, FightStartBossGuild>) {
        start->bossLifeMax = 500'000; // the life of the first guild boss
        start->bossLifeStr = std::to_string(start->bossLifeMax);
    }
    GameInfo::LoadBattleScene(start);
}

template <class Record>
void BeginStage(int32_t id)
{
    const auto stage = New<Record>();
    stage->cid = id;
    GameInfo::LoadBattleScene(stage, 1);
}

struct Kind {
    const char* name;
    void (*begin)(int32_t id);
};

const Kind kinds[] {
    { "stage",
        [](int32_t id) {
            DataPort::copy->GoFightApi(id, 0, {}, [](const json::object& reply, int32_t cid) { DataPort::copy->ToFightCB(reply, cid); });
        } },
    { "campaign", BeginStage<User_copyactivity_campaign> },
    { "tale", BeginStage<User_copyactivity_outcast> },
    { "arena", [](int32_t) { GameInfo::LoadArenaBattleScene(New<FightStartArena>()); } },
    { "ladder", [](int32_t) { GameInfo::LoadLadderBattleScene(); } },
    { "famous",
        [](int32_t id) {
            const auto start = New<FightStartFamous>();
            const auto row = Rows<Base_copyactivity_famous>().Find(id);
            start->cid = id;
            start->pid = row->pid;
            start->battleData = row->battleData;
            GameInfo::LoadBattleScene(start);
        } },
    { "tower", [](int32_t) { DataPort::tower->OnFight(); } },
    { "worldboss", AgainstBoss<FightStartBossWorld> },
    { "guildboss", AgainstBoss<FightStartBossGuild> },
    { "opening", [](int32_t) { GameInfo::LoadOpeningScene(); } },
};

/// Makes `floor` the next floor of the tower, with all its enemies, and heals all heroes.
void ClimbTo(Run& run, int32_t floor)
{
    run.Do({ "change", "user_pet", "blood", "100" });
    run.Do({ "change", "user_tower", "fightpro", "" });
    run.Do({ "change", "user_tower", "layer", std::to_string(floor - 1) });
}

/// Reports the beginning of a fight to the game server, which only accepts the results of fights that it knows.
void TellServer(Run& run, const std::string& kind, int32_t id)
{
    if (kind == "opening") // takes place before the first login
        return;
    const std::map<std::string, std::string> begun { { "campaign", "user_copyactivity_campaign" }, { "tale", "user_copyactivity_outcast" },
        { "famous", "user_copyactivity_famous" } };
    const auto player
        // a function, as there is no player before the first login
        = [&]() -> server::Player& { return run.TheClient().game.Find(run.Account()); };
    if (const auto found = begun.find(kind); found != begun.end())
        fights::Begin(player(), found->second, int64_t(id));
    if (kind == "arena")
        fights::Begin(player(), "arena", int64_t(id));
    if (kind == "worldboss")
        run.TheClient().game.Ask(run.Account(), "WorldBoss.accept_self", {});
    if (kind == "guildboss")
        run.TheClient().game.Ask(run.Account(), "GuildBoss.fightBegin", { { "id", 1 } });
}

void Enter(Run& run, const Args& args)
{
    const auto found = std::ranges::find(kinds, args[0], &Kind::name);
    if (found == std::end(kinds))
        throw std::runtime_error("there is no such battle: " + args[0]);
    const bool isDuel = args[0] == "arena" || args[0] == "ladder";
    const auto id = isDuel ? MakeTeam(run, args.Text(1, "Corvo"), args[0] == "arena" ? 0 : 2) : int32_t(args.Number(1, 1));
    TellServer(run, args[0], id);
    if (args[0] == "tower" && args.size() > 1)
        ClimbTo(run, id);
    found->begin(id);
}

void Begin(Run& run, const Args& args)
{
    Enter(run, args);
    run.Until([] { return InGameManager::IsValid() && InGameManager::I()->states.CurrentStateNo() == InGameManager::State::INBATTLE; }, 60,
        Standing);
}

void Push(Run& run, const Args& args)
{
    TheBattle();
    if (!InGameCharacterControlManager::IsValid())
        throw std::runtime_error("nobody can steer in this battle");
    const Ref<InGameCharacterControlManager> control = InGameCharacterControlManager::I();
    control->OnMoveStart();
    control->OnMove({ args.Number(0), args.Number(1) });
    run.TheClient().Pass(args.Number(2, 1));
    if (control)
        control->OnMoveEnd();
}

void Press(Run& run, const Args& args)
{
    const Ref<Player> hero = TheBattle().player;
    hero->SetKeyState(args[0], true);
    run.TheClient().Pass(args.Number(1, 0.1));
    if (hero)
        hero->SetKeyState(args[0], false);
}

Ref<Character> Nearest(const InGameManager& battle)
{
    Ref<Character> nearest;
    float least = 1e9f;
    for (const Ref<Character>& enemy : battle.enemyList) {
        if (!enemy || enemy->IsDied())
            continue;
        const float distance = glm::distance(enemy->transform->WorldPosition(), battle.player->transform->WorldPosition());
        if (distance < least)
            nearest = enemy, least = distance;
    }
    return nearest;
}

/// Fights like a player who runs to the nearest enemy and strikes.
void Fight(Run& run, const Args& args)
{
    const Clock& clock = run.TheClient().world.clock;
    const double until = clock.RealNow() + args.Number(0, 180); // also while the battle is paused
    while (InGameManager::IsValid() && !InGameManager::I()->isGameEnd && clock.RealNow() < until) {
        const InGameManager& battle = *InGameManager::I();
        const Ref<Player> hero = battle.player;
        const Ref<Character> enemy = hero ? Nearest(battle) : nullptr;
        if (hero && !hero->IsUseInput)
            hero->OpenAutoAI(false); // lets the tour control the hero, as if it had touched the stick
        if (enemy) {
            const glm::vec3 way = enemy->transform->WorldPosition() - hero->transform->WorldPosition();
            const float distance = glm::length(way);
            const glm::vec3 seen = InGameCameraManager::IsValid() ? InGameCameraManager::I()->orbitRig()->Forward() : hero->cameraForward;
            const glm::vec3 ahead = glm::normalize(glm::vec3(seen.x, 0, seen.z));
            const glm::vec3 right = glm::cross(glm::vec3(0, 1, 0), ahead);
            hero->horizontalDirection = glm::vec3(glm::dot(way, right), 0, glm::dot(way, ahead)) / std::max(distance, 0.1f);
            hero->SetKeyState("attack1", distance < 1.8f && !hero->GetButton("attack1"));
        } else if (hero)
            hero->ResetInput();
        run.TheClient().Pass(0.1);
    }
    if (InGameManager::IsValid() && InGameManager::I()->player)
        InGameManager::I()->player->ResetInput(); // releases the stick when the time is over
    run.CheckFailures();
}

void Hurt(Run& run, const Args& args)
{
    InGameManager& battle = TheBattle();
    const std::vector<Ref<Character>> whom = args[0] == "hero" ? std::vector<Ref<Character>> { battle.player } : battle.enemyList;
    for (const Ref<Character>& one : whom) {
        if (one && !one->IsDied())
            one->CurrentLifePoints(float(one->CurrentLifePoints() - one->LifePoints() * args.Number(1) / 100));
    }
    run.TheClient().Pass(0.1);
}

/// Changes the attributes of the team's heroes as if the team had another power. They keep their skills.
void SetPower(Run&, const Args& args)
{
    if (args.Number(0, -1) < 0) {
        fmt::print("the team's power is {}\n", User_pet::UserFightPower());
        return;
    }
    InGameManager& battle = TheBattle();
    const auto power = int32_t(args.Number(0));
    const float share = float(power) / float(std::max(User_pet::UserFightPower(), 1));
    for (const Ref<Character>& fighter : battle.allList) {
        const Ptr<FightRoleVo> data = fighter && dynamic_cast<Player*>(fighter.Get()) ? fighter->fightRoleVo() : nullptr;
        if (!data || !data->property)
            continue;
        data->property = New<Property>((data->propertyOrg ? *data->propertyOrg : *data->property) * share);
        for (float Property::* rate : { &Property::pArP, &Property::mArP, &Property::crit, &Property::tenacity })
            data->property.get()->*rate *= share;
        data->maxHp *= share;
        data->hp = data->maxHp;
        data->SetSuppress(power, GameInfo::enemyFight(), GameInfo::Started().outFight);
    }
}

const tour::Words words {
    { "battle KIND [ID]",
        "begins a fight and waits until it goes on: `battle stage 101`, or campaign 101, tale 111, tower, tower 12, arena Wren, ladder Wren, famous 1, worldboss, guildboss, opening",
        Begin },
    { "begin KIND [ID]", "only begins it", Enter },
    { "stick X Y [SECONDS]", "the hero runs that way, as seen from the camera; 0 1 is ahead", Push },
    { "press KEY [SECONDS]", "one of the hero's buttons: attack1, skill1 to skill10, roll", Press },
    { "fight [SECONDS]", "runs to the nearest enemy and strikes, until the battle ends", Fight },
    { "hurt WHOM PERCENT", "takes that much of the life of the hero or of all enemies", Hurt },
    { "power [POWER]", "says how strong the team is; or it fights as if it had that power", SetPower },
    { "fighters", "says how they stand", [](Run&, const Args&) { fmt::print("{}\n", Standing()); } },
    { "enemies COUNT", "so many enemies stand in the field and can be struck",
        [](Run&, const Args& args) {
            const auto count = std::ranges::count_if(
                TheBattle().enemyList, [](const Ref<Character>& one) { return one && !one->IsDied() && one->object->ActiveInScene(); });
            if (count != int64_t(args.Number(0)))
                throw std::runtime_error(fmt::format("there are {}: {}", count, Standing()));
        } },
    { "place SCENE [SECONDS]", "until the battle goes on in that scene",
        [](Run& run, const Args& args) {
            run.Until([&] { return run.TheClient().world.Get<Scenes>().Active() == args[0]; }, args.Number(1, 10), Standing);
        } },
    { "lost [SECONDS]", "until it is lost",
        [](Run& run, const Args& args) {
            run.Until([] { return GameInfo::isFightEnd() && !GameInfo::isWin(); }, args.Number(0, 180), Standing);
        } },
    { "won [SECONDS]", "until the battle is won",
        [](Run& run, const Args& args) {
            run.Until([] { return GameInfo::isFightEnd() && GameInfo::isWin(); }, args.Number(0, 180), Standing);
        } },
};

}
