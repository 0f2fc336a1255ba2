#include "battle/modes/room/diedhelper.h"

#include "battle/fighter/character.h"
#include "battle/hud/panels/pause.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/net/templetpool.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/messagebus.h"
#include "data/base/rows.h"
#include "data/fights/rows.h"
#include "data/texts/language.h"
#include "platform/room/rooms.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "presentation/effects/effectmanager.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(M::Battle::DiedHelperController, fx_died, fx_Resurrection)
DESCRIBE(M::Battle::DiedHelperControllerUI, exitTime, waitTime, tipText, priceText, waitButton, OnClickWait, OnClickBullions)
REMOTE(M::Battle::DiedHelperController, RumqRPC_ResurrectionPlayer, Master, uint8_t, std::string)

namespace M::Battle {

Ptr<Base_relive> RevivalRow(int32_t number)
{
    const auto& rows = Rows<Base_relive>().All();
    const auto row = std::ranges::find_if(rows, [number](const auto& each) { return each->num >= number; });
    return row != rows.end() ? *row : rows.empty() ? nullptr : rows.back();
}

// The object at the dead hero's place

/// The view's data contains the hero's view, the free revivals that are left, and the paid ones that have been used.
void DiedHelperController::OnStart()
{
    const room::List& data = View()->data;
    if (data.size() != 3)
        return;
    const Ref<RoomView> hero = M_Utility::FindRoomnetView(data[0].To<int32_t>());
    owner_ = hero ? hero->object->Find<Character>() : nullptr;
    freeTimes = data[1].To<int32_t>();
    noFreeTimes = data[2].To<int32_t>();
    if (owner_ && Effect::EffectManager::IsValid())
        current_fx_died
            = Effect::EffectManager::I()->Create(fx_died, { .at = owner_->transform->WorldPosition(), .parent = owner_->transform });
}

/// Removes the effect that marks the dead hero.
void DiedHelperController::EndDeath()
{
    if (current_fx_died && Effect::EffectManager::IsValid())
        Effect::EffectManager::I()->DestroyEffect(current_fx_died);
    current_fx_died = nullptr;
}

/// Replaces the effect of the dead hero by that of its revival, which plays once.
void DiedHelperController::ShowReturn()
{
    EndDeath();
    if (!std::exchange(hasReturned_, true) && Effect::EffectManager::IsValid())
        Effect::EffectManager::I()->Create(fx_Resurrection, { .at = owner_->transform->WorldPosition(), .parent = owner_->transform });
}

/// Stays at the hero's place and shows the panel to its player. Removes itself when the hero lives again.
void DiedHelperController::OnAfterFrame()
{
    const Ref<NetInGameManager> battle = NetInGameManager::I();
    if (!owner_ || !battle)
        return;
    transform->position = owner_->transform->WorldPosition();
    transform->rotation = owner_->transform->rotation;
    const bool isOver = InGameManager::IsDecided() || battle->states.CurrentStateNo() == InGameManager::State::GAME_OVER;
    if (isOver)
        HidePanel();
    if (panel_) // hidden while the pause window is open, as it would cover that
        panel_->object->Find<Widget>()->Shown(!GameSettingUIManager::IsValid() || !GameSettingUIManager::I()->IsOpen());
    if (!owner_->IsDied()) {
        ShowReturn();
        if (View()->IsMine())
            M::NetWork::RoomnetTempletPool::Remove(*object);
    } else if (!isOver && !panel_ && owner_->netOwnerID() == NetInGameManager::MyNumber()) {
        ShowPanel();
    }
}

/// Shows the panel with the price that the master will charge.
void DiedHelperController::ShowPanel()
{
    const Ref<GameObject> canvas = UIController::Canvas();
    if (!canvas || !templates.Has("DiedHelperControllerUI"))
        return;
    const Ptr<Base_relive> row = RevivalRow(noFreeTimes + 1); // `cost` is a text such as "spar:10"
    panel_ = templates.Make("DiedHelperControllerUI", world, canvas)->Find<DiedHelperControllerUI>();
    panel_->Init(*this, owner_->netOwnerID(), owner_->View()->Id(), row ? std::string(values::EntryOfAll(row->cost, 1, ':')) : "");
}

void DiedHelperController::HidePanel()
{
    if (panel_)
        panel_->object->Destroy();
    panel_ = nullptr;
}

void DiedHelperController::RumqRPC_ResurrectionPlayer(uint8_t result, const std::string& error)
{
    if (resurrectionPlayerResultsAction)
        resurrectionPlayerResultsAction(result, error);
}

// The panel

void DiedHelperControllerUI::OnEnable()
{
    MessageBus::AddListener(ConstUtility::MESSAGESHOWRESURRECTIONTIME, *this, &DiedHelperControllerUI::ShowTime);
}

void DiedHelperControllerUI::OnDisable()
{
    MessageBus::RemoveListener(ConstUtility::MESSAGESHOWRESURRECTIONTIME, *this, &DiedHelperControllerUI::ShowTime);
}

void DiedHelperControllerUI::Init(DiedHelperController& helper, int32_t owner, int32_t ownerView, const std::string& price)
{
    helper_ = helper;
    ownerId_ = owner;
    ownerViewId_ = ownerView;
    returnAt_ = world.clock.RealNow() + waitTime;
    priceText->text = price;
    waitButton->Shown(helper.freeTimes > 0);
    waitButton->text = Language::DebugGet("battle/returnfree", { helper.freeTimes });
    tipText->text = Language::DebugGet("battle/leavein", { exitTime });
    if (helper.freeTimes > 0)
        AwaitReturn();
}

/// Corrects the remaining waiting time by a message from the master.
void DiedHelperControllerUI::ShowTime(const Message& message)
{
    const auto* told = message.data.Value<ResurrectionTimeMessage>();
    if (told && told->playerId == ownerId_)
        returnAt_ = world.clock.RealNow() + waitTime - told->diedTime;
}

/// Requests the free revival when the waiting time is over. Doesn't depend on a message from the master, as that may be lost with the
/// connection.
void DiedHelperControllerUI::AwaitReturn()
{
    const double left = returnAt_ - world.clock.RealNow();
    // beside robots, the hero returns without this request, and with all of its health
    const char* text = world.Get<Rooms>().IsOffline() ? "battle/returnin" : "battle/returnhalf";
    tipText->text = Language::DebugGet(text, { std::max(int32_t(std::ceil(left)), 0) });
    if (left <= 0 && !isRefused_)
        Resurrection(Free);
}

/// Counts down until the free revival or, if there is none left, until the player leaves the battle.
void DiedHelperControllerUI::OnAfterFrame()
{
    if (!world.Get<Rooms>().IsInRoom())
        asked_.reset(); // request or answer may have been lost with the connection
    if (!helper_ || asked_)
        return;
    if (helper_->freeTimes > 0)
        return AwaitReturn();
    exitPassed_ += world.clock.Delta(); // game time, so the player can still choose after a long frame
    const auto left = int32_t(exitTime - exitPassed_);
    tipText->text = Language::DebugGet("battle/leavein", { left });
    if (const Ref<NetInGameManager> battle = NetInGameManager::I(); battle && left < 1)
        battle->object->Start(
            battle->RumqRPC_FightEndImmediate(/*isWin=*/false, /*sceneDestroy=*/false, /*doClean=*/false, /*endError=*/-1));
}

/// Asks the master to bring the hero back. Until the answer arrives, further requests are ignored.
void DiedHelperControllerUI::Resurrection(Type type)
{
    const Ref<NetInGameManager> battle = NetInGameManager::I();
    if (!helper_ || !battle || asked_ || !world.Get<Rooms>().IsInRoom())
        return;
    asked_ = type;
    helper_->resurrectionPlayerResultsAction = [self = Ref<DiedHelperControllerUI>(*this)](uint8_t result, const std::string& error) {
        if (self)
            self->Answered(result, error);
    };
    battle->View()->Call(To::Master, "RumqRPC_ResurrectionPlayer", helper_->View()->Id(),
        M_Utility::GetNetPlayerProperties(ConstUtility::NETPLAYERUID, 0), ownerId_, ownerViewId_, uint8_t(type));
}

/// Handles the master's answer. `result` is 0 if the request was refused.
void DiedHelperControllerUI::Answered(uint8_t result, const std::string& error)
{
    isRefused_ |= result == 0 && asked_ == Free;
    asked_.reset();
    if (result == 0)
        TipPort::ViewDialogTop({ .content = error, .isAnswer = true, .isHidCancel = true, .enterBtnName = Language::DebugGet(1) }); // "OK"
}

}
