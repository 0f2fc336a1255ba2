#include "testing/rehearsal.h"

#include "battle/actors/hits/hit.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/player.h"
#include "battle/flow/fightmission.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "core/game/gamesetting.h"
#include "data/records/pet.h"
#include "testing/players.h"

#include <fcntl.h>
#include <iomanip>
#include <sys/wait.h>
#include <unistd.h>

using M::Battle::FightMission, M::Battle::GameInfo, M::Battle::InGameManager;

namespace tour {

namespace {

template <class List>
float Life(const List& fighters)
{
    float now = 0, all = 0;
    for (const auto& fighter : fighters) {
        now += fighter && !fighter->IsDied() ? fighter->CurrentLifePoints() : 0;
        all += fighter ? fighter->LifePoints() : 0;
    }
    return all > 0 ? now / all : 0;
}

/// Whether a heavy blow, which shows before it lands, is about to strike the hero.
bool IsThreatened(const M::Battle::Player& hero, const InGameManager& battle)
{
    return std::ranges::any_of(battle.enemyList, [&hero](const auto& enemy) {
        const Ptr<M::MoveInfo> move = enemy && !enemy->IsDied() ? enemy->currentMove() : nullptr;
        if (!move || glm::distance(enemy->transform->WorldPosition(), hero.transform->WorldPosition()) > move->attackDistance + 1.5f)
            return false;
        return std::ranges::any_of(move->hits, [&move](const M::Hit& hit) {
            const int32_t left = hit.activeFramesBegin - move->currentFrame;
            return hit.hitStrength != M::Enums::HitStrengh::Weak && left > 0 && left < 8;
        });
    });
}

}

Fought FightByItself(Run& run, bool rolls)
{
    constexpr float longest = 400;
    M::Settings::GameSetting::AutoAiMode(2);
    run.Until([] { return InGameManager::IsValid() && InGameManager::I()->states.CurrentStateNo() == InGameManager::State::INBATTLE; }, 60);
    Fought result { .power = User_pet::UserFightPower(), .advised = GameInfo::enemyFight() };
    std::map<const void*, float> taken; // by each enemy
    while (InGameManager::IsValid() && !GameInfo::isFightEnd() && result.seconds < longest) {
        const InGameManager& battle = *InGameManager::I();
        if (battle.player && battle.player->IsUseInput)
            battle.player->OpenAutoAI(true);
        if (battle.player && rolls)
            battle.player->SetKeyState("roll", !battle.player->GetButton("roll") && IsThreatened(*battle.player, battle));
        result.life = Life(battle.players);
        for (const auto& enemy : battle.enemyList)
            if (enemy)
                taken[enemy.Get()] = std::max(taken[enemy.Get()], enemy->LifePoints() - enemy->CurrentLifePoints());
        result.seconds = battle.GameRunTime;
        run.TheClient().Pass(rolls ? 0.1 : 0.2, 1 / 30.0);
    }
    for (const auto& [enemy, damage] : taken)
        result.damage += damage;
    result.isOver = GameInfo::isFightEnd();
    result.isWon = result.isOver && GameInfo::isWin();
    FightMission::OnFightEnd(result.isWon);
    const std::vector<std::string> passed = FightMission::GetResultNumStr();
    for (size_t i = 0; i < std::min(passed.size(), result.stars.size()); ++i)
        result.stars[i] = passed[i] == "1";
    return result;
}

void DoLine(Run& run, const std::string& line)
{
    std::istringstream parts(line);
    for (std::string part; std::getline(parts, part, '|');) {
        std::istringstream step(part);
        std::vector<std::string> words;
        for (std::string word; step >> std::quoted(word);)
            words.push_back(word);
        run.Do(words);
    }
}

namespace {

Fought Rehearse(Run& run, const std::string& fight, int32_t seed)
{
    Fought result;
    try {
        run.Do({ "seed", std::to_string(seed) });
        run.TheClient().game.Find(run.Account()).Record("user")["action"] = 100;
        DoLine(run, fight);
        result = FightByItself(run);
        run.TheClient().Pass(4); // the server hears of it, and opens what comes next
        GameInfo::CloseBattleScene(false);
        run.Do({ "wait", "Main", "60" });
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}: {}\n", fight, error.what());
    }
    run.ForgiveFailures();
    return result;
}

[[noreturn]] void RehearseHere(const json::object& player, const std::vector<std::string>& fights, int32_t seed, int results)
{
    dup2(open("/dev/null", O_WRONLY), STDOUT_FILENO);
    try {
        const Tour::Settings settings;
        Run run(settings);
        Enter(run, player);
        for (const std::string& fight : fights) {
            const Fought result = Rehearse(run, fight, seed);
            if (write(results, &result, sizeof result) != sizeof result)
                break;
        }
    } catch (const std::exception& error) {
        fmt::print(stderr, "no fight could begin: {}\n", error.what());
    }
    _exit(0);
}

}

std::future<std::vector<Fought>> Rehearse(const json::object& player, std::vector<std::string> fights, int32_t seed)
{
    int ends[2];
    if (pipe(ends) != 0)
        throw std::runtime_error("there are no pipes left");
    std::fflush(nullptr); // what waits would be written twice
    const pid_t child = fork();
    if (child == 0)
        RehearseHere(player, fights, seed, ends[1]);
    close(ends[1]);
    return std::async(std::launch::deferred, [child, from = ends[0], count = fights.size()] {
        std::vector<Fought> results;
        for (Fought result; read(from, &result, sizeof result) == sizeof result;)
            results.push_back(result);
        close(from);
        waitpid(child, nullptr, 0);
        results.resize(count);
        return results;
    });
}

}
