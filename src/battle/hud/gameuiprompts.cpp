#include "battle/hud/gameuiprompts.h"

#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/moves/effects.h"
#include "battle/fighter/moves/messages.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/hud/newenemytip.h"
#include "battle/hud/panels/introduceui.h"
#include "core/fixedmirror.h"
#include "data/base/rows.h"
#include "data/fights/rows.h"
#include "data/texts/language.h"
#include "platform/story/story.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "presentation/camera/ingamecameramanager.h"

#include <random>

DESCRIBE(M::Battle::GameUIPrompts, startInfo, startGame, warningTipUI, exterminateUI, cinemaUI, Name, Terms, IntroduceUI, newEnemyIcon,
    newEnemyFace, newEnemyTipController, ClickNewEnemyTip)

using M::Common::FixedMirrorManager;

namespace M::Battle {

/// Registers the handlers of all messages that this class receives, or removes them.
void GameUIPrompts::Listen(bool isListening)
{
    const auto hear = [&](std::string_view type, auto operation, std::string_view recipient = "") {
        if (isListening)
            MessageBus::AddListener(type, *this, operation, recipient);
        else
            MessageBus::RemoveListener(type, *this, operation, recipient);
    };
    hear(ConstUtility::MESSAGESSHOWTARTGAMEINFO, &GameUIPrompts::ShowStartGameInfoUI);
    hear(ConstUtility::MESSAGESTARTGAME, &GameUIPrompts::ShowStartGameUI);
    hear(ConstUtility::MESSAGEWARNINGIP, &GameUIPrompts::OnWarningTip);
    hear(ConstUtility::MESSAGEEXTERMINATE, &GameUIPrompts::OnExterminate);
    hear(ConstUtility::MESSAGENEWENEMY, &GameUIPrompts::OnNewEnemyTip);
    hear(ConstUtility::MESSAGEGAMEUIBARK, &GameUIPrompts::OnGameUIBark);
    hear(ConstUtility::MESSAGEINGAMEEVENT, &GameUIPrompts::ShowCinemaUI, "ShowCinemaFadeInUI");
    hear(ConstUtility::MESSAGEINGAMEEVENT, &GameUIPrompts::ShowIntroduceUI, "ShowIntroduceUI");
}

// Banners at the start

/// Shows or hides the stage's name and the condition for winning, as the message says.
void GameUIPrompts::ShowStartGameInfoUI(const Message& message)
{
    if (const auto* start = message.data.Value<StartGameMessage>())
        Start(StageName(start->isShown, start->name, start->condition, start->done));
}

/// Shows or hides the stage's name and the condition for winning, and then calls `done`.
Routine GameUIPrompts::StageName(bool isShown, std::string name, std::string condition, Action<> done)
{
    if (isShown) {
        Name->text = Escaped(name);
        Terms->text = Language::DebugGet(22049) + Escaped(condition); // "To win: "
        startInfo->Shown(true);
        startInfo->alpha = 0;
        startInfo->shift = { -60, 0 };
        world.tweens.To(*startInfo, &Widget::shift, glm::vec2(0), 0.35);
        world.tweens.To(*startInfo, &Widget::alpha, 1, 0.35);
        co_await Seconds(1.5);
    } else if (startInfo->Shown()) {
        co_await world.tweens.To(*startInfo, &Widget::alpha, 0, 0.25);
    }
    done();
}

/// Hides the stage's name, shows the banner for the start of the fight, and then calls the sender's callback.
void GameUIPrompts::ShowStartGameUI(const Message& message)
{
    startInfo->Shown(false);
    if (const auto* start = message.data.Value<StartGameMessage>())
        Start(Banner(startGame, 0.5, start->done));
}

Routine GameUIPrompts::Banner(Ref<Widget> banner, double seconds, Action<> done)
{
    banner->Shown(true);
    banner->alpha = 0;
    banner->scale = glm::vec2(1.8f);
    world.tweens.To(*banner, &Widget::alpha, 1, 0.18).Real();
    co_await world.tweens.To(*banner, &Widget::scale, glm::vec2(1), 0.22).Real();
    co_await RealSeconds(seconds);
    co_await world.tweens.To(*banner, &Widget::alpha, 0, 0.2).Real();
    banner->Shown(false);
    done();
}

// Banners during the fight

/// Shows the warning before a strong wave, and then calls the sender's callback.
void GameUIPrompts::OnWarningTip(const Message& message)
{
    if (const auto* done = message.data.Value<Action<>>())
        Start(Banner(warningTipUI, 1.4, *done));
}

/// Shows the banner for defeated enemies, and then calls the sender's callback.
void GameUIPrompts::OnExterminate(const Message& message)
{
    const auto* done = message.data.Value<Action<>>();
    if (!done)
        return;
    InGameUIManager::I()->ActiveMainUI(false);
    Start(Banner(exterminateUI, 1.4, [done = *done] {
        done();
        if (InGameUIManager::IsValid())
            InGameUIManager::I()->ActiveMainUI(true);
    }));
}

// Announcements of new kinds of enemies

/// Called when an enemy appears that this battle introduces to the player.
void GameUIPrompts::OnNewEnemyTip(const Message& message)
{
    if (const auto* cid = message.data.Value<std::string>(); cid && !cid->empty())
        AddNewEnemyTip(*cid);
}

void GameUIPrompts::AddNewEnemyTip(const std::string& cid)
{
    if (!newEnemyTip)
        newEnemyTip = New<Controller::NewEnemyTipController::Pages>();
    if (std::ranges::find(*newEnemyTip, cid, [](const auto& page) { return page.first; }) == newEnemyTip->end())
        newEnemyTip->emplace_back(cid, ""); // without a name, the page shows the enemy's own model
}

/// Shows a speech bubble for a fighter, unless the last wave is over or another bubble is still visible. `talk` and the fighter's id are
/// the name of the lines, such as "bark_idle_1001".
void GameUIPrompts::Say(const std::string& talk, const Character& speaker)
{
    constexpr double shownFor = 4; // seconds
    const bool isOver = !SpawnManager::IsValid() || SpawnManager::I()->IsSpawnEnd();
    const Ref<story::Story> story = world.Find<story::Story>();
    if (isOver || !story || world.clock.Now() < lastBark_ + shownFor)
        return;
    if (story->Bark(talk + speaker.characterInfo->dataId, speaker.object, story::Story::Order::Random))
        lastBark_ = world.clock.Now();
}

/// Lets the player's hero, or a boss if there is one, say something every 20 seconds.
void GameUIPrompts::BarkNowAndThen()
{
    constexpr double pause = 20;
    if (!InGameManager::IsValid() || InGameManager::I()->isGameEnd || InGameManager::I()->GameRunTime <= 0)
        return;
    const double now = world.clock.Now();
    if (nextBark_ == 0)
        nextBark_ = now + pause;
    if (now < nextBark_)
        return;
    nextBark_ = now + pause;
    const InGameManager& battle = *InGameManager::I();
    Ref<Character> speaker = battle.player;
    for (const Ref<Character>& enemy : battle.enemyList) {
        if (enemy && enemy->object->tag == ConstUtility::TagBoss && enemy->object->ActiveInScene())
            speaker = enemy;
    }
    if (speaker && speaker->characterInfo && !speaker->IsDied())
        Say("bark_idle_", *speaker);
}

/// Lets fighters say something from time to time, and shows an icon while there are new enemies to introduce.
void GameUIPrompts::OnAfterFrame()
{
    BarkNowAndThen();
    const bool isThere = newEnemyTip && !newEnemyTip->empty();
    if (isThere == newEnemyIcon->object->Active())
        return;
    newEnemyIcon->Shown(isThere);
    if (!isThere)
        return;
    if (const auto row = Rows<Base_enemy>().Find(int32_t(::values::ParseInt(newEnemyTip->front().first))))
        newEnemyFace->src = "icon/head/" + row->urlPic;
    newEnemyIcon->scale = glm::vec2(0.3f);
    world.tweens.To(*newEnemyIcon, &Widget::scale, glm::vec2(1), 0.3);
}

void GameUIPrompts::ClickNewEnemyTip()
{
    if (!newEnemyTip || newEnemyTip->empty())
        return;
    newEnemyTipController->Init(newEnemyTip);
    InGameUIManager::I()->SetJoystick(false);
}

/// Called after a series of kills by one fighter. If it is one of the player's heroes, one of those who are alive says something.
void GameUIPrompts::OnGameUIBark(const Message& message)
{
    if (!InGameManager::IsValid())
        return;
    std::vector<Ref<Player>> living;
    bool isOwn = false;
    for (const Ref<Player>& hero : InGameManager::I()->players) {
        isOwn = isOwn || Ref<Object>(hero) == message.sender;
        if (hero && !hero->IsDied() && hero->object->ActiveInScene())
            living.push_back(hero);
    }
    static std::minstd_rand visualRandom { std::random_device()() }; // a separate generator, as the fight doesn't depend on this choice
    if (isOwn && !living.empty())
        Say("bark_kill_", *living[visualRandom() % living.size()]);
}

/// Shows black bars at the top and bottom of the screen during a cinematic move.
void GameUIPrompts::ShowCinemaUI(const Message& message)
{
    const auto* payload = message.data.Value<com::Oxbrel::Messages::InGameEventMessage>();
    const auto* owner = payload && payload->ingameEvent ? dynamic_cast<Character*>(payload->ingameEvent->sender.Get()) : nullptr;
    const Ref<GameObject> filmed = InGameCameraManager::IsValid() ? InGameCameraManager::I()->cinematicOwner : nullptr;
    if (owner && (!filmed || filmed == owner->object))
        Start(Cinema(payload->ingameEvent->boolParameter));
}

/// Fades the black bars in or out.
Routine GameUIPrompts::Cinema(bool isEntering)
{
    world.tweens.Kill(*cinemaUI);
    cinemaUI->Shown(true);
    co_await world.tweens.To(*cinemaUI, &Widget::alpha, isEntering ? 1.f : 0.f, 0.3).Real();
    cinemaUI->Shown(cinemaUI->alpha > 0);
}

// Banners that introduce a fighter

/// Shows or hides the banner that introduces a fighter. The player can't act while it is visible.
void GameUIPrompts::ShowIntroduceUI(const Message& message)
{
    const auto* payload = message.data.Value<com::Oxbrel::Messages::InGameEventMessage>();
    const auto* owner = payload && payload->ingameEvent ? dynamic_cast<Character*>(payload->ingameEvent->sender.Get()) : nullptr;
    if (!owner || !owner->characterInfo || (IntroduceUIOwner && IntroduceUIOwner != Ref<Object>(owner->object)))
        return;
    if (!payload->ingameEvent->boolParameter) {
        if (!IntroduceUIOwner)
            return;
        EndIntroduce();
        InGameUIManager::I()->ActiveMainUI(true);
        return;
    }
    IntroduceUIOwner = owner->object;
    FixedMirrorManager& time = *FixedMirrorManager::CreateInstance();
    if (time.Owner() && time.Owner() != IntroduceUIOwner)
        time.ResetFixedMirror();
    if (InGameCameraManager::IsValid() && InGameCameraManager::I()->cinematicOwner != owner->object)
        InGameCameraManager::I()->ResetCameraCinematic();
    if (FixedMirrorManager::fixedMirrorSpeed() >= 1)
        time.FixedMirror(*owner->object, nullptr, { .speed = 1, .fixedMirrorSpeed = 1 });
    const float seconds = payload->ingameEvent->floatParameter > 0 ? payload->ingameEvent->floatParameter : 10;
    if (IntroduceUI->StartIntroduce(*owner, seconds, { *this, &GameUIPrompts::EndIntroduce }) && Ostrel::config)
        Ostrel::config->lockInputs = Ostrel::config->lockMovements = true;
}

/// Hides the banner that introduces a fighter, and lets the player act again.
void GameUIPrompts::EndIntroduce()
{
    IntroduceUI->HideAll();
    if (Ostrel::config)
        Ostrel::config->lockInputs = Ostrel::config->lockMovements = false;
    if (const Ref<Object> owner = std::exchange(IntroduceUIOwner, nullptr); owner && FixedMirrorManager::IsValid())
        FixedMirrorManager::I()->ResetFixedMirror(*owner);
}

}
