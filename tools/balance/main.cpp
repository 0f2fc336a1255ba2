// Plays a list of fights by itself, each with several seeds, and prints how many were won, how long they took, how much life was left and
// how often each star was earned. Whoever changes a table of fighters or skills sees here what that does:
//
//     build/daily/balance                    # all of tools/balance/fights.txt
//     build/daily/balance fights.txt 8       # another list, and 8 seeds instead of 4
//     build/daily/balance fights.txt 8 roll  # the same for a good player, who rolls out of heavy blows
//
// A line of the list holds the words of a tour, separated by "|"; the last one begins the fight.
#include "battle/flow/fightmission.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/actors/hits/hit.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/player.h"
#include "core/game/gamesetting.h"
#include "data/records/pet.h"
#include "platform/values/lists.h"
#include "testing/players.h"

#include <fcntl.h>
#include <fstream>
#include <iomanip>
#include <iostream>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using M::Battle::FightMission, M::Battle::GameInfo, M::Battle::InGameManager;

namespace {

/// How one fight ended.
struct Result {
    bool isOver = false, isWon = false;
    float seconds = 0, life = 0; // that is left to the whole team, as a share
    float damage = 0; // that all enemies took
    int32_t power = 0, advised = 0;
    std::array<bool, 3> stars {};
};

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

/// The hero that the player steers fights by itself, and each that follows it.
Result Play(const std::string& line, int32_t seed, bool rolls)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    std::istringstream words(line);
    for (std::string part; std::getline(words, part, '|');) {
        std::istringstream step(part);
        std::vector<std::string> said;
        for (std::string word; step >> std::quoted(word);)
            said.push_back(word);
        run.Do(said);
        if (said.at(0) == "player") {
            run.Do({ "seed", std::to_string(seed) });
            M::Settings::GameSetting::AutoAiMode(2);
        }
    }
    run.Until([] { return InGameManager::IsValid() && InGameManager::I()->states.CurrentStateNo() == InGameManager::State::INBATTLE; }, 60);
    Result result { .power = User_pet::UserFightPower(), .advised = GameInfo::enemyFight() };
    std::map<const void*, float> taken; // by each enemy
    while (InGameManager::IsValid() && !GameInfo::isFightEnd() && result.seconds < 400) {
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

/// Plays it in a process of its own, since a process fights one battle at a time. Returns the end of the pipe that the result comes from.
int Begin(const std::string& line, int32_t seed, bool rolls)
{
    int ends[2];
    if (pipe(ends) != 0)
        throw std::runtime_error("there are no pipes left");
    if (fork() == 0) {
        dup2(open("/dev/null", O_WRONLY), STDOUT_FILENO);
        Result result;
        try {
            result = Play(line, seed, rolls);
        } catch (const std::exception& error) {
            if (seed == 1) // the others end alike
                fmt::print(stderr, "{}: {}\n", line, error.what());
        }
        [[maybe_unused]] const ssize_t written = write(ends[1], &result, sizeof result);
        _exit(0);
    }
    close(ends[1]);
    return ends[0];
}

void Print(const std::string& line, const std::vector<Result>& results)
{
    int32_t won = 0, over = 0;
    float seconds = 0, life = 0, damage = 0;
    std::array<int32_t, 3> stars {};
    for (const Result& each : results) {
        won += each.isWon;
        over += each.isOver;
        seconds += each.seconds;
        life += each.isWon ? each.life : 0;
        damage += each.damage;
        for (size_t i = 0; i < stars.size(); ++i)
            stars[i] += each.stars[i];
    }
    const float count = float(results.size());
    fmt::print("{:<46} {:>6} / {:<6}  won {}/{}  {:>4.0f} s  life {:>3.0f} %  stars {}  damage {:.0f}{}\n", line, results[0].power,
        results[0].advised, won, results.size(), seconds / count, won > 0 ? 100 * life / float(won) : 0, fmt::join(stars, " "),
        damage / count, over < std::ssize(results) ? "  (some didn't end)" : "");
    std::fflush(stdout);
}

}

int main(int count, char** words)
{
    const std::string file = count > 1 ? words[1] : "tools/balance/fights.txt";
    const int32_t seeds = count > 2 ? std::atoi(words[2]) : 4;
    const bool rolls = count > 3 && words[3] == std::string_view("roll");
    std::ifstream list(file);
    if (!list) {
        fmt::print(stderr, "there is no list {}\n", file);
        return 1;
    }
    std::vector<std::string> lines;
    for (std::string line; std::getline(list, line);)
        if (!line.empty() && line[0] != '#')
            lines.push_back(line);

    struct Job {
        size_t line;
        int pipe;
    };
    std::vector<std::vector<Result>> results(lines.size());
    std::deque<Job> running;
    const auto finish = [&] {
        const Job job = running.front();
        running.pop_front();
        Result result;
        if (read(job.pipe, &result, sizeof result) != sizeof result)
            fmt::print(stderr, "{} crashed\n", lines[job.line]);
        close(job.pipe);
        wait(nullptr);
        results[job.line].push_back(result);
        if (std::ssize(results[job.line]) == seeds)
            Print(lines[job.line], results[job.line]);
    };
    for (size_t line = 0; line < lines.size(); ++line) {
        for (int32_t seed = 1; seed <= seeds; ++seed) {
            if (running.size() >= std::max(1u, std::thread::hardware_concurrency()))
                finish();
            running.push_back({ line, Begin(lines[line], seed, rolls) });
        }
    }
    while (!running.empty())
        finish();
}
