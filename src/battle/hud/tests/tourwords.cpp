#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/results/fightend.h"
#include "battle/hud/results/fightresult.h"

#include "data/base/dataport.h"
#include "data/dungeons/port.h"
#include "testing/run.h"
#include "ui/framework/views/uicontroller.h"

// Commands of tours that bring a battle to its end.

using namespace M::Battle;

namespace {

/// Restores the life of the player's heroes, as a strong enemy could kill them before the tour ends the battle.
void Heal()
{
    if (InGameManager::IsValid())
        for (const Ref<Character>& hero : InGameManager::I()->allList)
            if (hero && !hero->IsDied() && hero->isLocalControl() && dynamic_cast<Player*>(hero.Get()))
                hero->CurrentLifePoints(hero->LifePoints());
}

void Slay(tour::Run& run, const tour::Args& args)
{
    const double until = run.TheClient().world.clock.RealNow() + args.Number(0, 60); // real time, as a pause stops the game's own
    while (InGameManager::IsValid() && !GameInfo::isFightEnd() && run.TheClient().world.clock.RealNow() < until) {
        const InGameManager& battle = *InGameManager::I();
        Heal();
        for (const Ref<Character>& enemy : InGameManager::Fighters(battle.enemyList)) {
            const bool isSpared = args.Number(1) != 0 && enemy && enemy->object->tag == ConstUtility::TagBoss;
            if (enemy && enemy->object->Active() && !enemy->IsDied() && !isSpared)
                enemy->DoKill(Ref<BattleStageObject>(battle.player));
        }
        run.TheClient().Pass(0.5);
    }
    run.CheckFailures();
}

void WaitForFight(tour::Run& run)
{
    const auto goesOn = [] {
        return InGameManager::IsValid() && InGameManager::I()->states.CurrentStateNo() == InGameManager::State::INBATTLE
            && InGameManager::I()->player;
    };
    run.Until(goesOn, 60, [] { return std::string("the battle hasn't begun"); });
    for (int32_t i = 0; i < 8; ++i) {
        run.TheClient().Pass(0.25);
        Heal();
    }
}

/// Wins the present battle, whichever screen has started it, and waits for its result.
void Win(tour::Run& run, const tour::Args& args)
{
    WaitForFight(run);
    Slay(run, args);
    run.Until([] { return GameInfo::isFightEnd() && GameInfo::isWin(); }, 30, [] { return std::string("it isn't won"); });
    run.TheClient().Pass(5);
}

void Lose(tour::Run& run, const tour::Args&)
{
    WaitForFight(run);
    InGameManager::I()->FightFailureImmediate();
    run.Until([] { return GameInfo::isFightEnd(); }, 30, [] { return std::string("it goes on"); });
    run.TheClient().Pass(5);
}

void Fall(tour::Run& run, const tour::Args& args)
{
    for (int32_t i = 0; i < int32_t(args.Number(0, 1)) && InGameManager::IsValid() && InGameManager::I()->player; ++i) {
        InGameManager::I()->player->DoKill({});
        run.TheClient().Pass(6);
    }
    run.CheckFailures();
}

void Enter(tour::Run& run, const tour::Args& args)
{
    const auto id = int32_t(args.Number(0));
    DataPort::copy->GoFightApi(id, 0, {}, [](const json::object& reply, int32_t cid) { DataPort::copy->ToFightCB(reply, cid); });
    run.Until([&run] { return bool(run.TheUi().Find("startInfo")); }, 60, [] { return std::string("the battle hasn't begun"); });
}

/// Returns the result of a battle of that kind, without fighting one.
Ptr<FightEndVo> Sample(FightResultWinType kind, bool isWon)
{
    FightEnd end;
    end.isWin = isWon;
    end.star = 2;
    end.starStr = { "1", "0", "1" };
    end.mode = New<FightStartType>(New<FightStartCommon>());
    end.damage = 123'456;
    end.deltaScore = isWon ? 12 : -8;
    end.rankBefore = 60;
    end.iconUrl = "crabface";
    end.heroIcons = { "marenhero", "tobinhero", "isoldehero" };
    end.heroLives = { 0.8f, 0.35f, 0 };
    if (kind == FightResultWinType::Rank) {
        const auto rank = New<FightEndVo_Rank>();
        rank->points = 14;
        rank->currentScore = 140;
        rank->scoreMax = 300;
        rank->data = 3;
        rank->award = "rankingIcon:20,gold:100";
        return rank;
    }
    if (kind == FightResultWinType::TeamBoss || kind == FightResultWinType::Guild) {
        const auto boss = kind == FightResultWinType::Guild ? New<FightEndVo_Guild>() : New<FightEndVo_Boss>();
        boss->playerList = { { "Wren", "marenhero", "52000", true }, { "Anna", "tobinhero", "31000" }, { "Corvo", "isoldehero", "9000" } };
        boss->gold = 500;
        boss->gold2 = 20;
        boss->points = 30;
        boss->funIcon = "boss";
        boss->valueNazme = "Damage";
        boss->award = "i_1000:2,i_1001:1,gold:50";
        boss->mvpStartIndex = 1;
        boss->extraStartIndex = 2;
        return boss;
    }
    return FightEndKind::Of(kind).record(end,
        { { "addWards", "exp:20,pexp:30,gold:120,spar:3,badge:40,food:2,wh:90,i_1001:1" }, { "data", "a,12,b,c,3,d" }, { "rank", 7 },
            { "highCount", 1200 }, { "user_worldboss_ranking", json::object { { "rank", 7 }, { "total", 88'000 }, { "hurt", 88'000 } } } });
}

void ShowResult(tour::Run& run, const tour::Args& args)
{
    constexpr int32_t last = int32_t(FightResultWinType::Campaign);
    if (args.Number(0) < 0 || args.Number(0) > last)
        throw std::runtime_error(fmt::format("the kinds of results go from 0 to {}", last));
    const auto kind = FightResultWinType(int32_t(args.Number(0)));
    const bool isWon = args.Number(1, 1) != 0;
    const Ref<Widget> canvas = UIController::CanvasFront()->Find<Widget>();
    if (const Ref<GameObject> before = canvas->transform->Find("FightResult"))
        before->Destroy(When::Now);
    const Ref<FightResultCommon> frame = FightResultCommon::Make(canvas);
    frame->uiWin = FightEndKind::Of(kind).uiWin;
    frame->uiLose = FightEndKind::Of(kind).uiLose;
    frame->uiBtn = "FRBtnConnent";
    const Ptr<FightEndVo> record = Sample(kind, isWon);
    record->win = isWon;
    frame->Init(record);
    run.TheClient().Pass(0.5);
    frame->Reset(record);
    run.TheClient().Pass(3);
    run.CheckFailures();
}

/// Pushes the stick and doesn't release it: pictures can then show how it looks while it is used.
void Steer(tour::Run& run, const tour::Args& args)
{
    Ui& ui = run.TheUi();
    const Ref<Widget> stick = ui.Find("Joystick");
    if (!stick)
        throw std::runtime_error("there is no stick; " + run.Shown());
    const glm::vec2 middle = stick->OnScreen().Middle();
    ui.Down(5, middle);
    run.TheClient().Pass(0.05);
    ui.Move(5, middle + glm::vec2(args.Number(0), args.Number(1)));
    run.TheClient().Pass(args.Number(2, 0.5));
}

/// Turns the camera by dragging a finger over the free part of the screen.
void Look(tour::Run& run, const tour::Args& args)
{
    constexpr int frames = 10;
    Ui& ui = run.TheUi();
    glm::vec2 at(ui.Place().Middle());
    ui.Down(6, at);
    for (int i = 0; i < frames; ++i) {
        at.x += float(args.Number(0)) / frames;
        ui.Move(6, at);
        run.TheClient().Pass(0.03);
    }
    ui.Up(6, at);
    run.TheClient().Pass(0.3);
}

const tour::Words words {
    { "look X", "a finger drags the battle's picture so far to the side", Look },
    { "steer X Y [SECONDS]", "a finger pulls the stick so far, and stays there", Steer },
    { "result KIND [0]", "shows the result panel of a kind of battle by its number in FightResultWinType; with 0 that of a defeat",
        ShowResult },
    { "enter STAGE", "begins a fight and waits for the banner with its name", Enter },
    { "fall [TIMES]", "the hero that the player steers dies, and the next one after it", Fall },
    { "win [SECONDS]", "waits until the battle goes on, and wins it at once; then its result shows", Win },
    { "lose", "waits until the battle goes on, and loses it at once; then its result shows", Lose },
    { "slay [SECONDS] [1]", "the hero kills every enemy that comes, until the battle ends; with 1 it spares bosses", Slay },
};

}
