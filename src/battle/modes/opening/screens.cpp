#include "battle/fighter/character.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "core/constutility.h"
#include "core/timemanager.h"
#include "data/tables/language.h"
#include "platform/ui/widgets.h"
#include "ui/common/notices/tipport.h"

namespace M::Battle {

/// Tells a new player one thing after the other, each until it has been done or some time has passed.
class OpeningGuide : public Component {
public:
    /// Leaves the battle, after a question.
    void PauseClick()
    {
        if (!InGameManager::IsValid() || InGameManager::I()->disabledButton || M::Common::TimeManager::GamePause())
            return;
        M::Common::TimeManager::GamePause(true);
        const auto leave = [] {
            M::Common::TimeManager::GamePause(false);
            MessageBus::SendMessage(ConstUtility::MESSAGESCENEOPENING, std::string("end"), {}, "end");
        };
        const auto stay = [] { M::Common::TimeManager::GamePause(false); };
        TipPort::ViewAnswer(M::Language::DebugGet(423), leave, stay);
    }

    Ref<Widget> btnSkipOpening, hintBox;
    Ref<Label> hint;

private:
    void OnStart() override { Start(Guide()); }

    using IsDone = std::function<bool(const Player& hero)>;

    Routine Guide()
    {
        co_await Until([] { return Ostrel::gameRunning && InGameManager::IsValid() && InGameManager::I()->player; });
        const Ref<Player> first = InGameManager::I()->players.front();
        const glm::vec3 from = InGameManager::I()->player->transform->WorldPosition();
        const std::pair<const char*, IsDone> steps[] {
            { "opening/move", [from](const Player& hero) { return glm::distance(from, hero.transform->WorldPosition()) > 2; } },
            { "opening/strike", [](const Player& hero) { return hero.currentMoveName() == "Attack2"; } },
            { "opening/skill", [](const Player& hero) { return hero.currentMove() && hero.currentMove()->isSkill(); } },
            { "opening/hero", [first](const Player& hero) { return &hero != first.Get(); } },
            { "opening/roll", [](const Player& hero) { return hero.currentMoveName() == "Roll"; } },
        };
        for (const auto& [text, isDone] : steps) {
            co_await Show(text, isDone);
            co_await Seconds(1.5);
        }
    }

    Routine Show(std::string text, IsDone isDone)
    {
        hint->text = M::Language::Get(text);
        hintBox->Shown(true);
        hintBox->alpha = 0;
        world.tweens.To(*hintBox, &Widget::alpha, 1, 0.3);
        const double late = world.clock.Now() + 12;
        co_await Until([this, isDone, late] {
            const Ref<Player> hero = InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
            return !hero || isDone(*hero) || world.clock.Now() > late;
        });
        co_await Seconds(0.6);
        co_await world.tweens.To(*hintBox, &Widget::alpha, 0, 0.3);
        hintBox->Shown(false);
    }
};

/// Shows its lines one by one, and ends the battle then or at a tap.
class OpeningEnd : public View {
public:
    std::vector<Ref<Label>> lines;

private:
    void OnStart() override
    {
        object->Start(Show());
        click.Add(*this, &OpeningEnd::End);
    }

    Routine Show()
    {
        co_await Seconds(1.2);
        for (const Ref<Label>& line : lines) {
            co_await world.tweens.To(*line, &Widget::alpha, 1, 0.8);
            co_await Seconds(2.2);
        }
        co_await Seconds(1);
        End();
    }

    void End()
    {
        MessageBus::SendMessage(ConstUtility::MESSAGESCENEOPENING, std::string("end"), {}, "end");
        object->Destroy();
    }
};

}

DESCRIBE(M::Battle::OpeningGuide, btnSkipOpening, hintBox, hint, PauseClick)
DESCRIBE(M::Battle::OpeningEnd, lines)
