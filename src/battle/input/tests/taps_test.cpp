/*
 * Plays a real fight, feeds it touches and keys, and judges by the name of the hero's current move
 * whether they took effect. BattleControls starts the battle while it is constructed; then each
 * test alternates between input and passing frames, since moves begin and end only as frames pass.
 * Presses builds on it and tries pairs of controls at growing intervals, for each hero of the
 * team. The keyboard outlives a test, so every pressed key has to be released again.
 */
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/attackbutton.h"
#include "battle/hud/ingameuimanager.h"
#include "data/base/dataport.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "platform/stage/set.h"
#include "platform/ui/keymap.h"
#include "testing/players.h"
#include "testing/run.h"

#include <gtest/gtest.h>

using M::Battle::InGameManager;

/// Tests of touches and keys in a fight. A frame takes as long as a step of the fight, as on most devices; other tests have shorter frames.
class BattleControls : public testing::Test {
protected:
    /// Lets a second pass. Returns whether the hero was in a move whose name begins with `move`.
    bool Sees(const char* move)
    {
        bool isSeen = false;
        for (int passed = 0; passed < 30; ++passed) {
            client.Pass(frame, frame);
            // The loop doesn't stop at a hit, so a full second passes in any case and callers can
            // count on it. A prefix is enough: "Attack" also accepts "Attack1" and "Attack2".
            isSeen |= InGameManager::I()->player->currentMoveName().starts_with(move);
        }
        return isSeen;
    }

    static constexpr double frame = 1. / 30;
    const Tour::Settings settings;
    tour::Run run { settings };
    // Members are initialized in the order of their declaration: `run` needs `settings`,
    // BeginBattle needs `run`, and `ui` is taken when the battle is already there. Keep this
    // order.
    Client& client = BeginBattle();
    Ui& ui = run.TheUi();
    const glm::vec2 besideTheStick { 430, 380 };

private:
    Client& BeginBattle()
    {
        tour::Enter(run, "known");
        DataPort::user->data->adventureFormation = fmt::format("{},1003,1004,0", DataPort::user->Role()->pid); // one hero of each career
        run.Do({ "battle", "stage", "101" });
        run.TheClient().Pass(1, frame);
        return run.TheClient();
    }
};

TEST_F(BattleControls, ATapStrikes)
{
    int strikes = 0;
    for (int i = 0; i < 5; ++i) {
        ui.Down(5, besideTheStick);
        // Lifted after two frames and without a movement, the touch is a tap and not a hold or a
        // swipe.
        client.Pass(2 * frame, frame);
        ui.Up(5, besideTheStick);
        strikes += Sees("Attack");
    }
    EXPECT_EQ(strikes, 5);
}

TEST_F(BattleControls, ASwipeRolls)
{
    const glm::vec2 end = besideTheStick + glm::vec2(90, 0);
    ui.Down(5, besideTheStick);
    client.Pass(frame, frame);
    ui.Move(5, end);
    client.Pass(frame, frame);
    ui.Up(5, end);
    EXPECT_TRUE(Sees("Roll"));
}

/// A downward swipe makes the hero roll towards the viewer, whatever direction he faced, even during an attack. The direction has to be an
/// input ("rotate"), because a battle server receives nothing but inputs.
TEST_F(BattleControls, ARollGoesWhereTheSwipeGoes)
{
    M::Battle::Player& hero = *InGameManager::I()->player;
    // Otherwise a hit by an enemy could interrupt the attack or the roll that is checked.
    hero.ControlsScript()->SetInvincable(1e6f, false, 0);
    const Ref<stage::Eye> eye = client.world.Find<stage::Eye>();
    for (const bool strikes : { false, true }) {
        client.Pass(3, frame);
        // In the first round this sets the key to false, so the hero is standing when the swipe
        // comes; in the second he is in an attack.
        keyboard.Press("J", strikes);
        keyboard.Press("J", false);
        client.Pass(4 * frame, frame);
        EXPECT_EQ(hero.currentMoveName().starts_with("Attack"), strikes);
        const glm::vec3 from = hero.transform->WorldPosition(), ahead = eye->target - eye->transform->WorldPosition();
        ui.Down(5, besideTheStick);
        client.Pass(frame, frame);
        // Screen points have y growing downward, so adding 90 moves the finger down.
        ui.Move(5, besideTheStick + glm::vec2(0, 90));
        client.Pass(frame, frame);
        ui.Up(5, besideTheStick + glm::vec2(0, 90));
        // The input is there as soon as the finger is lifted, before another frame passes. It has
        // to be gone again after the roll.
        EXPECT_NE(hero.GetAxis("rotate"), 0);
        EXPECT_TRUE(Sees("Roll"));
        EXPECT_EQ(hero.GetAxis("rotate"), 0);
        const glm::vec3 way = hero.transform->WorldPosition() - from;
        // Height is left out, as only the direction on the ground counts. A value below -0.8 means
        // that the roll deviates by less than about 37 degrees from the way towards the camera.
        EXPECT_LT(glm::dot(glm::normalize(glm::vec2(way.x, way.z)), glm::normalize(glm::vec2(ahead.x, ahead.z))), -0.8f) << strikes;
    }
}

/// While gathering strength, the hero turns to the right side of the screen, and then to the left.
TEST_F(BattleControls, WhoGathersStrengthTurnsWithTheStick)
{
    M::Battle::Player& hero = *InGameManager::I()->player;
    hero.ControlsScript()->SetInvincable(1e6f, false, 0);
    keyboard.Press("J", true);
    // Holding the key for this long brings the hero into "Gather", on which the rest of the test
    // depends.
    client.Pass(1.2, frame);
    ASSERT_EQ(hero.currentMoveName(), "Gather");
    for (const auto& [key, side] : { std::pair("D", 1.f), { "A", -1.f } }) {
        keyboard.Press(key, true);
        client.Pass(0.4, frame);
        keyboard.Press(key, false);
        const Ref<stage::Eye> eye = client.world.Find<stage::Eye>();
        const glm::vec3 ahead = eye->target - eye->transform->WorldPosition();
        // For an eye that looks along -z, this product is +x, the right side of the screen.
        const glm::vec3 right = glm::normalize(glm::cross(ahead, glm::vec3(0, 1, 0)));
        // The factor `side` lets one check serve both keys: facing left gives about -1, which
        // becomes 1 for "A". The limit of 0.7 allows about 45 degrees.
        EXPECT_GT(glm::dot(hero.transform->rotation * glm::vec3(0, 0, 1), right) * side, 0.7f) << key;
        EXPECT_EQ(hero.currentMoveName(), "Gather");
    }
    keyboard.Press("J", false); // all tests share the keyboard
}

/// A key that was pressed shortly before the change of heroes takes effect for the next hero, unless the first hero has already reacted to
/// it. Enemies no longer aim at the first hero.
TEST_F(BattleControls, AChangeOfHeroesLosesNoPress)
{
    InGameManager& battle = *InGameManager::I();
    // A reference of its own, because `battle.player` becomes another hero with each change.
    const Ref<M::Battle::Player> first = battle.player;
    const auto aimAtFirst = [&] {
        return std::ranges::count_if(battle.enemyList, [&](const auto& enemy) { return enemy->GetCurrentLockTarget() == first; });
    };
    client.Pass(3, frame);
    // Without an enemy that aims at him now, the count of 0 after the change would prove nothing.
    EXPECT_GT(aimAtFirst(), 0);
    // From here on, fighters don't act by themselves, so the moves seen below come from the
    // pressed keys.
    for (const auto& fighter : battle.allList)
        fighter->StopAI();
    const auto press = [this](const char* key) {
        keyboard.Press(key, true);
        client.Pass(frame, frame);
        keyboard.Press(key, false);
        client.Pass(2 * frame, frame);
    };
    client.Pass(2, frame);
    press("J");
    ASSERT_TRUE(battle.player->currentMoveName().starts_with("Attack"));
    ASSERT_TRUE(battle.SubstitutionPlayer(1));
    EXPECT_FALSE(Sees("Attack"));
    EXPECT_EQ(aimAtFirst(), 0);
    client.Pass(5, frame);
    press("Space");
    ASSERT_TRUE(battle.player->currentMoveName().starts_with("Roll"));
    // The hero is still rolling and hasn't reacted to this key when he is replaced, so the attack
    // falls to the next one.
    press("J");
    ASSERT_TRUE(battle.SubstitutionPlayer(2));
    EXPECT_TRUE(Sees("Attack"));
}

TEST_F(BattleControls, AFingerThatSlidesFromOneButtonOntoAnotherPressesThat)
{
    const glm::vec2 attack = ui.Find("Attack")->OnScreen().Middle(), roll = ui.Find("Roll")->OnScreen().Middle();
    ui.Down(5, attack);
    EXPECT_TRUE(Sees("Attack"));
    ui.Move(5, roll);
    EXPECT_TRUE(Sees("Roll"));
    ui.Up(5, roll);
    // The finger went down on another button, but lifting it must release the one on which it has
    // ended.
    EXPECT_FALSE(ui.Find("Roll")->object->Find<M::Battle::AttackButton>()->IsDown);
}

TEST_F(BattleControls, AButtonOverWhichAFilmHasPassedWorksAgain)
{
    const glm::vec2 attack = ui.Find("Attack")->OnScreen().Middle(), roll = ui.Find("Roll")->OnScreen().Middle();
    ui.Down(5, attack);
    ui.Move(5, roll);
    // The buttons vanish and return while the finger is still down, and it is lifted only
    // afterwards. Nothing of this interrupted touch may keep a button pressed.
    M::Battle::InGameUIManager::I()->ActiveMainUI(false);
    client.Pass(frame, frame);
    M::Battle::InGameUIManager::I()->ActiveMainUI(true);
    client.Pass(frame, frame);
    ui.Up(5, roll);
    client.Pass(2, frame);
    // A first press might work and still leave a state behind that spoils the next, so two are
    // tried.
    for (const char* press : { "first", "second" }) {
        ui.Down(5, attack);
        // No frame passes between down and up. The button is up again before the fight goes on,
        // and the strike must follow nevertheless.
        ui.Up(5, attack);
        EXPECT_FALSE(ui.Find("Attack")->object->Find<M::Battle::AttackButton>()->IsDown);
        EXPECT_TRUE(Sees("Attack")) << press;
        client.Pass(1, frame);
    }
}

TEST_F(BattleControls, AFingerThatHasRestedCastsTheSkillOverWhichItIsLifted)
{
    ui.Down(5, besideTheStick);
    // After resting for a second, the finger's way to the button no longer counts as a swipe,
    // which would make the hero roll.
    client.Pass(1, frame);
    const glm::vec2 skill = ui.Find("Skill1")->OnScreen().Middle();
    ui.Move(5, skill);
    client.Pass(2 * frame, frame);
    ui.Up(5, skill);
    EXPECT_TRUE(Sees("Skill1"));
}

TEST_F(BattleControls, KeysOfSkillsPressTheButtonsAsTheyLie)
{
    const std::pair<const char*, const char*> keys[] { { "U", "Skill1" }, { "2", "Skill2" }, { "O", "Skill3" }, { "P", "SkillWeapon" } };
    for (const auto& [key, name] : keys) {
        M::Battle::Player& hero = *InGameManager::I()->player;
        // Fills the gauge before each key, so that the points spent on one skill aren't missing
        // for the next.
        hero.CurrentGaugePoints(hero.GaugePoints());
        const auto* button = dynamic_cast<const M::Battle::AttackButton*>(ui.Find(name).Get());
        ASSERT_TRUE(button);
        keyboard.Press(key, true);
        keyboard.Press(key, false);
        // The expected move is taken from the button itself, since its name may differ from that
        // of the widget.
        EXPECT_TRUE(Sees(button->moveName.c_str())) << key;
        client.Pass(1, frame);
    }
}

TEST_F(BattleControls, WhoIsStunnedRollsButDoesntStrike)
{
    M::Battle::Player& hero = *InGameManager::I()->player;
    // The stun has to outlast the first call of Sees, which takes one second, so that the hero is
    // still stunned when "Space" is pressed.
    hero.StunTime1(3);
    hero.currentSubState(M::Enums::SubStates::Stunned);
    keyboard.Press("J", true);
    keyboard.Press("J", false);
    EXPECT_FALSE(Sees("Attack"));
    keyboard.Press("Space", true);
    keyboard.Press("Space", false);
    EXPECT_TRUE(Sees("Roll"));
}

TEST_F(BattleControls, WhoeverHasGivenUpStrikesNoMore)
{
    const auto strike = [] {
        keyboard.Press("J", true);
        keyboard.Press("J", false);
    };
    strike();
    EXPECT_TRUE(client.PassUntil([] { return InGameManager::I()->player->currentMoveName() == "Attack1"; }, 1));
    InGameManager::I()->FightFailureImmediate(); // the fight is lost during this attack
    client.Pass(10 * frame, frame);
    strike();
    // Looking for "Attack" could match the first attack, which may still be running, so the test
    // asks for the strike that would follow it.
    EXPECT_FALSE(Sees("Attack2"));
}

namespace {

// One action in three forms: its key, the widget to touch, and the beginning of the name of the
// move that it should cause.
struct Deed {
    const char *key, *button, *move;
};
constexpr Deed strike { "J", "Attack", "Attack" }, roll { "Space", "Roll", "Roll" }, cast { "U", "Skill1", "Skill1" },
    castAnother { "I", "Skill2", "Skill2" };

}

/// Presses two controls one after another, each for a moment: with keys, or with a finger on the buttons. The parameter is the hero's place
/// in the team.
class Presses : public BattleControls, public testing::WithParamInterface<int32_t> {
protected:
    M::Battle::Player& Hero() const { return *InGameManager::I()->player; }

    /// Waits until the hero stands still and both moves are available. Nobody can be hurt, and nobody else acts.
    void Rest(const Deed& first, const Deed& second)
    {
        const auto isReady = [this](const Deed& deed) {
            // "Attack" is merely a prefix, but cooldown and remaining uses are looked up by a full
            // name, so the first strike of the chain stands for it.
            const std::string move = deed.move == std::string("Attack") ? "Attack1" : deed.move;
            return Hero().characterInfo->GetLaveCD(move) <= 0 && Hero().characterInfo->GetCurrentMoveTimes(move) > 0;
        };
        for (const auto& fighter : InGameManager::I()->allList) {
            fighter->StopAI();
            fighter->ControlsScript()->SetInvincable(1e6f, false, 0);
        }
        InGameManager::I()->GameRunTime = 0; // keeps the fight from reaching its time limit
        do {
            client.Pass(frame, frame);
        } while (Hero().currentMove() || !isReady(first) || !isReady(second));
        Hero().CurrentGaugePoints(Hero().GaugePoints());
    }

    void Press(const Deed& deed, bool isFinger)
    {
        const glm::vec2 at = ui.Find(deed.button)->OnScreen().Middle();
        isFinger ? ui.Down(5, at) : keyboard.Press(deed.key, true);
        isFinger ? ui.Up(5, at) : keyboard.Press(deed.key, false);
    }

    bool Plays(const Ptr<M::MoveInfo>& besides, const Deed& deed) const
    {
        // Strike after strike has the same prefix twice. Comparing with `besides`, the move that
        // was already running, tells the second from the first; nullptr accepts whichever move
        // fits.
        return Hero().currentMove() && Hero().currentMove() != besides && Hero().currentMoveName().starts_with(deed.move);
    }
};

TEST_P(Presses, ActAsSoonAsTheyMay)
{
    if (GetParam() > 0)
        ASSERT_TRUE(InGameManager::I()->SubstitutionPlayer(GetParam()));
    client.Pass(2, frame);
    // Compared below with the number of frames for which the second press had to wait.
    const int32_t remembered = M::Ostrel::config->executionBufferTime;
    constexpr std::pair<const Deed*, const Deed*> cases[] { { &strike, &strike }, { &strike, &roll }, { &strike, &cast },
        { &roll, &strike }, { &roll, &cast }, { &cast, &strike }, { &cast, &roll }, { &cast, &castAnother } };
    for (const auto& [first, second] : cases) {
        // Steps of 3 alternate between even and odd, so keys are used at 0, 6 and 12 frames and a
        // finger at 3, 9 and 15. The loop ends when the first move is over before the second press
        // is due.
        for (int32_t at = 0;; at += 3) {
            const bool isFinger = at % 2;
            SCOPED_TRACE(fmt::format("{}, and {} {} frames later with {}", first->move, second->move, at, isFinger ? "a finger" : "keys"));
            Rest(*first, *second);
            Press(*first, isFinger);
            for (int32_t i = 0; i < 5 && !Plays(nullptr, *first); ++i)
                client.Pass(frame, frame);
            const Ptr<M::MoveInfo> running = Hero().currentMove();
            ASSERT_TRUE(Plays(nullptr, *first));
            client.Pass(at * frame, frame);
            if (Hero().currentMove() != running)
                break;
            Press(*second, isFinger);
            int32_t waited = 0;
            // Counts how long the first move goes on after the second press, whether it ends by
            // itself or is cut short.
            for (; Hero().currentMove() == running; ++waited)
                client.Pass(frame, frame);
            for (int32_t i = 0; i < 3 && !Plays(running, *second); ++i)
                client.Pass(frame, frame);
            // A press may be lost only if it had to wait too long. If `remembered` were 10, a loss
            // after 12 frames would be accepted, but one after 8 would fail.
            EXPECT_TRUE(Plays(running, *second) || waited > remembered) << "lost after " << waited << " frames";
        }
    }
}

// These are the places of the three heroes whom BeginBattle puts into the formation.
INSTANTIATE_TEST_SUITE_P(Heroes, Presses, testing::Values(0, 1, 2));
