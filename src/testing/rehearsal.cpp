#include "testing/rehearsal.h"

#include "battle/actors/hits/hit.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/player.h"
#include "battle/flow/fightmission.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "data/heroes/records.h"
#include "data/options/gamesetting.h"
#include "testing/players.h"

#include <fcntl.h>
#include <fstream>
#include <iomanip>
#include <sys/wait.h>
#include <unistd.h>

using M::Battle::FightMission, M::Battle::GameInfo, M::Battle::InGameManager;

namespace tour {

namespace {

/// Returns the share of its life that a whole team has left.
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

}

bool IsThreatened(const M::Battle::Player& hero)
{
    // in frames: the time that a player needs to recognise a move, and how long before a hit it is time to roll
    constexpr int32_t sight = 8, early = 8;
    return std::ranges::any_of(InGameManager::I()->enemyList, [&hero](const auto& enemy) {
        const Ptr<M::MoveInfo> move = enemy && !enemy->IsDied() ? enemy->currentMove() : nullptr;
        if (!move || move->currentFrame < sight
            || glm::distance(enemy->transform->WorldPosition(), hero.transform->WorldPosition()) > move->attackDistance + 1.5f)
            return false;
        const auto isNear = [&move](int32_t frame) { return frame > move->currentFrame && frame - move->currentFrame < early; };
        const auto isHeavy = [&](const M::Hit& hit) {
            return (move->isSkill() || hit.hitStrength != M::Enums::HitStrengh::Weak) && isNear(hit.activeFramesBegin);
        };
        return std::ranges::any_of(move->hits, isHeavy)
            || (move->isSkill() && std::ranges::any_of(move->projectiles, [&isNear](const M::Projectile& shot) {
                   return std::ranges::any_of(shot.castingFrames, isNear);
               }));
    });
}

namespace {

/// Steers the hero where no automatic mode is allowed: it runs to the nearest enemy, strikes, and uses its skills one after the other.
void Steer(const InGameManager& battle)
{
    M::Battle::Player& hero = *battle.player;
    const auto way = [&hero](const auto& enemy) { return enemy->transform->WorldPosition() - hero.transform->WorldPosition(); };
    Ref<M::Battle::Character> nearest;
    for (const auto& enemy : battle.enemyList)
        if (enemy && !enemy->IsDied() && enemy->object->ActiveInScene()
            && (!nearest || glm::length(way(enemy)) < glm::length(way(nearest))))
            nearest = enemy;
    if (!nearest)
        return hero.ResetInput();
    const glm::vec3 ahead = glm::normalize(glm::vec3(hero.cameraForward.x, 0, hero.cameraForward.z)),
                    right = glm::cross(glm::vec3(0, 1, 0), ahead), to = way(nearest);
    const float distance = std::max(glm::length(to), 0.1f);
    const bool isNear = distance < 1.8f;
    hero.horizontalDirection = isNear ? glm::vec3(0) : glm::vec3(glm::dot(to, right), 0, glm::dot(to, ahead)) / distance;
    const auto turn = int32_t(battle.GameRunTime * 2) % 6; // every third second, each skill is pressed once
    for (const int32_t skill : { 1, 2, 3 })
        hero.SetKeyState(fmt::format("skill{}", skill), isNear && turn == skill);
    hero.SetKeyState("attack1", isNear && !hero.GetButton("attack1"));
}

}

Fought FightByItself(Run& run, bool rolls)
{
    constexpr float longest = 400;
    M::Settings::GameSetting::AutoAiMode(2);
    run.Until([] { return InGameManager::IsValid() && InGameManager::I()->states.CurrentStateNo() == InGameManager::State::INBATTLE; }, 60);
    Fought result { .power = User_pet::UserFightPower(), .advised = GameInfo::enemyFight() };
    std::map<const void*, float> taken; // the most that each enemy has taken so far
    while (InGameManager::IsValid() && !GameInfo::isFightEnd() && result.seconds < longest) {
        const InGameManager& battle = *InGameManager::I();
        if (battle.player && !GameInfo::hasAutoAi())
            Steer(battle);
        else if (battle.player && battle.player->IsUseInput)
            battle.player->OpenAutoAI(true);
        if (battle.player && rolls)
            battle.player->SetKeyState("roll", !battle.player->GetButton("roll") && IsThreatened(*battle.player));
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

/// Plays one fight with the present player. If it can't begin, `isOver` stays false.
Fought Rehearse(Run& run, const std::string& fight, int32_t seed)
{
    Fought result;
    try {
        run.Do({ "seed", std::to_string(seed) });
        run.TheClient().game.Find(run.Account()).Record("user")["action"] = 100;
        DoLine(run, fight);
        result = FightByItself(run);
        run.TheClient().Pass(4); // meanwhile the server notes the result, and unlocks what comes next
        GameInfo::CloseBattleScene(/*isReFight=*/false);
        run.Do({ "wait", "Main", "60" });
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}: {}\n", fight, error.what());
    }
    run.ForgiveFailures();
    return result;
}

constexpr std::string_view argument = "--rehearse";

/// Returns an unused path for a temporary file.
std::filesystem::path NewFile()
{
    static int32_t number = 0;
    return std::filesystem::temp_directory_path() / fmt::format("rehearsal-{}-{}", getpid(), ++number);
}

}

bool RehearseFor(int count, char** words)
{
    if (count != 3 || words[1] != argument)
        return false;
    const std::filesystem::path file = words[2];
    std::ifstream asked(file);
    const json::value task = json::parse(asked);
    std::ofstream results(file.string() + ".results", std::ios::binary);
    const Tour::Settings settings;
    Run run(settings);
    Enter(run, task.at("player").as_object());
    for (const json::value& fight : task.at("fights").as_array()) {
        const Fought result = Rehearse(run, std::string(fight.as_string()), task.at("seed").to_number<int32_t>());
        results.write(reinterpret_cast<const char*>(&result), sizeof result);
    }
    return true;
}

std::future<std::vector<Fought>> Rehearse(const json::object& player, const std::vector<std::string>& fights, int32_t seed)
{
    const std::filesystem::path file = NewFile();
    std::ofstream(file) << json::serialize(json::object { { "player", player }, { "fights", json::value_from(fights) }, { "seed", seed } });
    const pid_t child = fork();
    if (child == 0) {
        dup2(open("/dev/null", O_WRONLY), STDOUT_FILENO);
        execl("/proc/self/exe", "rehearsal", argument.data(), file.c_str(), nullptr);
        _exit(1);
    }
    return std::async(std::launch::deferred, [child, file, count = fights.size()] {
        waitpid(child, nullptr, 0);
        std::vector<Fought> results(count);
        const std::filesystem::path answer = file.string() + ".results";
        std::ifstream read(answer, std::ios::binary);
        for (Fought& result : results)
            read.read(reinterpret_cast<char*>(&result), sizeof result);
        std::filesystem::remove(file);
        std::filesystem::remove(answer);
        return results;
    });
}

}
