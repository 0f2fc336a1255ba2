#include "battle/hud/gameuiprompts.h"

#include "battle/fighter/moves/effects.h"
#include "battle/fighter/moves/messages.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "data/tables/language.h"
#include "platform/world.h"

DESCRIBE(M::Battle::GameUIPrompts, startInfo, startGame, warningTipUI, exterminateUI, cinemaUI, Name, Terms)

namespace M::Battle {

void GameUIPrompts::OnEnable()
{
    MessageBus::AddListener(ConstUtility::MESSAGESSHOWTARTGAMEINFO, *this, &GameUIPrompts::ShowStartGameInfoUI);
    MessageBus::AddListener(ConstUtility::MESSAGESTARTGAME, *this, &GameUIPrompts::ShowStartGameUI);
    MessageBus::AddListener(ConstUtility::MESSAGEWARNINGIP, *this, &GameUIPrompts::OnWarningTip);
    MessageBus::AddListener(ConstUtility::MESSAGEEXTERMINATE, *this, &GameUIPrompts::OnExterminate);
    MessageBus::AddListener(ConstUtility::MESSAGEINGAMEEVENT, *this, &GameUIPrompts::ShowCinemaUI, "ShowCinemaFadeInUI");
}

void GameUIPrompts::OnDisable()
{
    MessageBus::RemoveListener(ConstUtility::MESSAGESSHOWTARTGAMEINFO, *this, &GameUIPrompts::ShowStartGameInfoUI);
    MessageBus::RemoveListener(ConstUtility::MESSAGESTARTGAME, *this, &GameUIPrompts::ShowStartGameUI);
    MessageBus::RemoveListener(ConstUtility::MESSAGEWARNINGIP, *this, &GameUIPrompts::OnWarningTip);
    MessageBus::RemoveListener(ConstUtility::MESSAGEEXTERMINATE, *this, &GameUIPrompts::OnExterminate);
    MessageBus::RemoveListener(ConstUtility::MESSAGEINGAMEEVENT, *this, &GameUIPrompts::ShowCinemaUI, "ShowCinemaFadeInUI");
}

// The start

void GameUIPrompts::ShowStartGameInfoUI(const Message& message)
{
    if (const auto* start = message.data.Value<StartGameMessage>())
        Start(StageName(start->isShown, start->name, start->condition, start->done));
}

Routine GameUIPrompts::StageName(bool isShown, std::string name, std::string condition, Action<> done)
{
    if (isShown) {
        Name->text = Escaped(name);
        Terms->text = Language::DebugGet(22049) + Escaped(condition);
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

// On the way

void GameUIPrompts::OnWarningTip(const Message& message)
{
    if (const auto* done = message.data.Value<Action<>>())
        Start(Banner(warningTipUI, 1.4, *done));
}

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

/// Black bars above and below, while a move is shown like a film.
void GameUIPrompts::ShowCinemaUI(const Message& message)
{
    const auto* told = message.data.Value<com::Oxbrel::Messages::InGameEventMessage>();
    if (told && told->ingameEvent && told->ingameEvent->sender)
        Start(Cinema(told->ingameEvent->boolParameter));
}

Routine GameUIPrompts::Cinema(bool isEntering)
{
    cinemaUI->Shown(true);
    co_await world.tweens.To(*cinemaUI, &Widget::alpha, isEntering ? 1.f : 0.f, 0.3).Real();
    cinemaUI->Shown(isEntering);
}

}
