#include "tools/balance/duels.h"

#include "battle/fighter/moves/messages.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/player.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "core/constutility.h"
#include "core/messagebus.h"
#include "data/heroes/records.h"
#include "data/options/gamesetting.h"
#include "testing/players.h"
#include "testing/rehearsal.h"
#include "tools/balance/processes.h"

using M::Battle::Character, M::Battle::GameInfo, M::Battle::InGameManager;

namespace {

/// How our hero fights: automatically, by running and attacking only, or automatically and rolling out of heavy blows.
enum class Way { Automatic, Strikes, Rolls };

/// What is measured in one fight.
struct Duel {
    bool isOver = false, isWon = false;
    float seconds = 0, life = 0;
    float firstSkill = -1, firstDistance = 0; // when an opponent first uses a skill, and from how far away
    // the greatest share of its life that a hero of ours has lost through one use of a skill, and of a normal attack
    float worstSkill = 0, worstBlow = 0;
    float notice = 0; // seconds between the beginning of that skill and its first hit
    char name[64] {};
    float firstDeath = -1; // when the first fighter of either side died; -1 if none has
    float half = -1; // when the player's hero had lost half of its life; -1 if it hasn't
};

/// Watches a fight and records what the opponents do.
class Witness : public Component {
public:
    Duel duel;

private:
    // The latest attack or skill of an opponent.
    struct Play {
        const M::MoveInfo* move = nullptr;
        std::string name;
        bool isSkill = false;
        float begin = 0;
        std::map<const void*, float> taken; // life that each of our heroes has lost through this move
        float firstHit = -1;
    };

    void OnCreate() override { MessageBus::AddListener(ConstUtility::MESSAGEHITNUMBER, *this, &Witness::OnHit); }

    static bool IsOurs(const void* fighter)
    {
        const InGameManager& battle = *InGameManager::I();
        return std::ranges::none_of(battle.enemyList, [fighter](const auto& enemy) { return enemy.Get() == fighter; });
    }

    // Records the opponents' attacks and skills as they begin.
    void OnFrame() override
    {
        if (!InGameManager::IsValid() || InGameManager::I()->states.CurrentStateNo() != InGameManager::State::INBATTLE)
            return;
        const InGameManager& battle = *InGameManager::I();
        const auto hero = battle.player;
        if (began_ < 0)
            began_ = float(world.clock.Now());
        const float now = float(world.clock.Now()) - began_;
        for (const auto& fighter : battle.allList)
            if (fighter && fighter->IsDied() && duel.firstDeath < 0)
                duel.firstDeath = now;
        if (hero && duel.half < 0 && hero->CurrentLifePoints() < hero->BattleStageObject::LifePoints() / 2)
            duel.half = now;
        for (const auto& enemy : battle.enemyList) {
            const Ptr<M::MoveInfo> move = enemy && !enemy->IsDied() ? enemy->currentMove() : nullptr;
            Play& play = plays_[enemy.Get()];
            if (!move || move.get() == play.move || !(move->isSkill() || move->isAttack()))
                continue;
            play = { .move = move.get(), .name = enemy->LogName() + " " + move->moveName, .isSkill = move->isSkill(), .begin = now };
            if (!play.isSkill || duel.firstSkill >= 0 || !hero)
                continue;
            duel.firstSkill = now;
            duel.firstDistance = glm::distance(enemy->transform->WorldPosition(), hero->transform->WorldPosition());
        }
    }

    // Records how much life our heroes lose through each attack or skill.
    void OnHit(const Message& message)
    {
        const auto* blow = message.data.Value<com::Oxbrel::Messages::HitNumberMessage>();
        if (!blow || !blow->obj || !blow->hurtObj || !IsOurs(blow->hurtObj.Get()) || began_ < 0)
            return;
        const auto found = plays_.find(dynamic_cast<Character*>(blow->obj->master().Get()));
        if (found == plays_.end() || !found->second.move)
            return;
        Play& play = found->second;
        if (play.firstHit < 0)
            play.firstHit = float(world.clock.Now()) - began_ - play.begin;
        const float share = (play.taken[blow->hurtObj.Get()] += blow->lost) / std::max(blow->hurtObj->LifePoints(), 1.f);
        if (!play.isSkill)
            duel.worstBlow = std::max(duel.worstBlow, share);
        else if (share > duel.worstSkill) {
            duel.worstSkill = share;
            duel.notice = play.firstHit;
            play.name.copy(duel.name, sizeof duel.name - 1);
            duel.name[std::min(play.name.size(), sizeof duel.name - 1)] = 0;
        }
    }

    std::map<const void*, Play> plays_;
    float began_ = -1;
};

}

DESCRIBE(Witness)

namespace {

/// Begins a fight of this kind between players of equal power.
void Challenge(tour::Run& run, const std::string& kind, int32_t seed)
{
    if (kind == "arena") {
        for (const auto& hero : tour::Equals(run, 3, size_t(seed)))
            GameInfo::netUserPet[0].push_back(hero);
        GameInfo::LoadArenaBattleScene(New<FightStartArena>());
    } else if (kind == "ladder") {
        GameInfo::netUserPet[2] = tour::Equals(run, 3, size_t(seed));
        GameInfo::LoadLadderBattleScene();
    } else {
        if (kind == "3v3")
            run.Do({ "at", "20:05" }); // a time at which the guild war takes place
        run.Do({ "room", kind, std::to_string(seed) });
    }
}

/// Fights as a player who only runs and attacks, or lets the hero fight automatically. If the game mode doesn't allow the latter, the hero
/// gets the AI of players who are simulated by the server.
void Fight(tour::Run& run, Way way)
{
    constexpr int32_t longest = 400; // in seconds
    if (way == Way::Strikes)
        return run.Do({ "fight", std::to_string(longest) });
    M::Settings::GameSetting::AutoAiMode(2); // 2: the hero fights without the player
    const M::Battle::Player* thinking = nullptr;
    for (int32_t i = 0; i < longest * 30 && InGameManager::IsValid() && !GameInfo::isFightEnd(); ++i) {
        const InGameManager& battle = *InGameManager::I();
        const Ref<M::Battle::Player> hero = battle.player;
        if (GameInfo::hasAutoAi()) {
            if (hero && hero->IsUseInput)
                hero->OpenAutoAI(true);
        } else if (hero && !hero->IsDied() && std::exchange(thinking, hero.Get()) != hero.Get()) {
            hero->InitAI("2000"); // the behaviour tree of players who are simulated
            hero->ResetAI();
        }
        if (hero && way == Way::Rolls)
            hero->SetKeyState("roll", !hero->GetButton("roll") && tour::IsThreatened(*hero));
        run.TheClient().Pass(1 / 30., 1 / 30.);
    }
}

/// Plays one fight with this random seed.
Duel Play(const std::string& kind, int32_t level, Way way, int32_t seed)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    run.Do({ "player", "raised", std::to_string(level) });
    run.Do({ "wait", "Main", "60" });
    run.Do({ "seed", std::to_string(seed) });
    Challenge(run, kind, seed);
    run.Do({ "fighting", "60" });
    // created now, because the change of the scene has destroyed all earlier objects
    const Ref<Witness> witness = run.TheClient().world.Create("Witness")->Add<Witness>();
    Fight(run, way);
    Duel duel = witness ? witness->duel : Duel();
    duel.isOver = GameInfo::isFightEnd();
    duel.isWon = duel.isOver && GameInfo::isWin();
    duel.seconds = InGameManager::IsValid() ? InGameManager::I()->GameRunTime : 0;
    return duel;
}

/// Prints the mean values of several fights in one line.
void Print(const std::string& title, const std::vector<Duel>& duels)
{
    if (duels.empty())
        return fmt::print(stderr, "{} crashed\n", title);
    int32_t won = 0, over = 0;
    Duel sum, worst;
    for (const Duel& each : duels) {
        won += each.isWon;
        over += each.isOver;
        sum.seconds += each.seconds;
        sum.firstSkill += each.firstSkill;
        sum.firstDistance += each.firstDistance;
        sum.firstDeath += each.firstDeath;
        sum.half += each.half;
        sum.worstSkill += each.worstSkill;
        sum.worstBlow += each.worstBlow;
        if (each.worstSkill > worst.worstSkill)
            worst = each;
    }
    const float count = float(duels.size());
    fmt::print(
        "{:<22} won {}/{} {:5.1f} s, first death {:4.1f}, half {:4.1f}; first skill {:4.1f} s from {:4.1f} m; skill {:3.0f} % (worst {:3.0f} "
        "% {} after {:.2f} s), blow {:3.0f} %{}\n",
        title, won, duels.size(), sum.seconds / count, sum.firstDeath / count, sum.half / count, sum.firstSkill / count,
        sum.firstDistance / count, 100 * sum.worstSkill / count, 100 * worst.worstSkill, worst.name, worst.notice,
        100 * sum.worstBlow / count, over < std::ssize(duels) ? "  (some didn't end)" : "");
    std::fflush(stdout);
}

}

void PrintDuels(int seeds, const std::vector<std::string>& only)
{
    const auto isAsked = [&only](const std::vector<std::string>& all, const std::string& one) {
        const auto isOfThese = [&all](const std::string& each) { return std::ranges::find(all, each) != all.end(); };
        return std::ranges::none_of(only, isOfThese) || std::ranges::find(only, one) != only.end();
    };
    const std::vector<std::string> levels { "20", "45", "80" }, kinds { "1v1", "pairs", "teams", "1v1_3P", "ladder", "arena", "3v3" },
        ways { "automatic", "strikes", "rolls" };
    Processes<Duel> processes;
    for (const std::string& level : levels)
        for (const std::string& kind : kinds)
            for (size_t way = 0; way < ways.size(); ++way)
                if (isAsked(levels, level) && isAsked(kinds, kind) && isAsked(ways, ways[way]))
                    processes.Add([=](int32_t seed) { return Play(kind, std::stoi(level), Way(way), seed); }, seeds,
                        [title = fmt::format("{} {} {}", kind, level, ways[way])](const std::vector<Duel>& duels) { Print(title, duels); });
}
