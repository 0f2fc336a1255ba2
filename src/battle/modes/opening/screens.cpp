#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "core/constutility.h"
#include "core/timemanager.h"
#include "data/texts/language.h"
#include "platform/stage/set.h"
#include "platform/ui/templates.h"
#include "platform/ui/widgets.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

namespace M::Battle {

/// Additions to the user interface for the tutorial battle. Its pause button offers to leave, instead of opening a pause window.
class InGameUIManager_XuZhang : public Component {
public:
    void OnStart() override
    {
        if (!InGameUIManager::IsValid())
            return;
        InGameUIManager::I()->hidesUnknownMoves = true;
        InGameUIManager::I()->marksFallen = false;
    }

    void PauseClick()
    {
        if (!InGameManager::IsValid() || (InGameUIManager::IsValid() && InGameUIManager::I()->disabledPause) || InGameManager::IsDecided()
            || M::Common::TimeManager::GamePause())
            return;
        M::Common::TimeManager::GamePause(true);
        const auto leave = [] {
            M::Common::TimeManager::GamePause(false);
            MessageBus::SendMessage(ConstUtility::MESSAGESCENEOPENING, std::string("end"), {}, "end");
        };
        const auto stay = [] { M::Common::TimeManager::GamePause(false); };
        TipPort::ViewAnswer(M::Language::DebugGet(423), leave, stay); // "Skip the opening battle?"
    }
};

/// Shows lines of text one after the other. Then, or after a tap, it starts the film "Flight".
class OpeningEnd : public View {
public:
    std::vector<Ref<Label>> lines;

private:
    void OnStart() override
    {
        gate_ = world.Find<stage::Set>(); // the scene of the battle
        if (gate_)
            gate_->object->Active(false); // this page covers it, and drawing it would make the text last longer on a slow computer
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

    /// Starts the film "Flight", in which the player takes part.
    void End()
    {
        if (!gate_ || std::exchange(hasEnded_, true))
            return;
        gate_->object->Active(true);
        for (const Ref<stage::Eye>& eye : std::vector(world.Get<stage::OnStage>().eyes))
            eye->object->Active(false); // the battle's camera
        constexpr int32_t filmLayer = 9; // a layer of its own, so the film shows no remains of the battle
        const Ref<GameObject> film = templates.Make("Flight", world, gate_->object);
        for (const Ref<Transform>& part : film->FindAll<Transform>(Look::Everywhere))
            part->object->layer = filmLayer;
        for (const Ref<stage::Eye>& eye : film->FindAll<stage::Eye>())
            eye->layers = 1u << filmLayer;
        templates.Make("FlightScreen", world, object->transform->Parent());
        object->Destroy();
    }

    Ref<stage::Set> gate_; // the scene of the battle
    bool hasEnded_ = false;
};

}

DESCRIBE(M::Battle::InGameUIManager_XuZhang, PauseClick)
DESCRIBE(M::Battle::OpeningEnd, lines)
