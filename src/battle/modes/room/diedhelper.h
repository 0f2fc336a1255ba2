#pragma once

#include "core/messagebus.h"
#include "platform/room/listener.h"
#include "platform/ui/widgets.h"

namespace M::Battle {

class Character;
class DiedHelperController;
struct ResurrectionTimeMessage;

/// Where a fallen player asks to come back: for free after a while or at once, or for money. Who has no free return left and pays
/// nothing leaves the battle.
class DiedHelperControllerUI : public Component {
public:
    void Init(DiedHelperController& helper, int32_t owner, int32_t ownerView, const std::string& price);
    void OnClickWait() { Resurrection(Free); }
    void OnClickBullions() { Resurrection(Paid); }

    int32_t exitTime = 10, waitTime = 15; // seconds

private:
    enum Type : uint8_t { Free = 1, Paid = 2 };

    void OnEnable() override;
    void OnDisable() override;
    void OnAfterFrame() override;
    void ShowTime(const Message& message);
    void AwaitReturn();
    void Resurrection(Type type);
    void Answered(uint8_t result, const std::string& error);

    Ref<Label> tipText, priceText;
    Ref<Button> waitButton;
    Ref<DiedHelperController> helper_;
    int32_t ownerId_ = -1, ownerViewId_ = -1;
    double exitPassed_ = 0;
    double returnAt_ = 0; // when the free return is asked for; moved by what the master tells
    std::optional<Type> asked_; // what the master hasn't answered yet
    bool isRefused_ = false; // the free return isn't asked for again by itself
};

/// The room makes one where a hero falls in a battle against a boss, and removes it when the hero lives again. Everybody sees by it who can
/// come back; its player gets the panel.
class DiedHelperController : public RoomListener {
public:
    /// The master's answer to a request; 0 with the reason why not.
    void RumqRPC_ResurrectionPlayer(uint8_t result, const std::string& error);

    std::function<void(uint8_t result, const std::string& error)> resurrectionPlayerResultsAction;
    int32_t freeTimes = 0, noFreeTimes = 0; // free returns left, and paid ones used, when it was made
    std::string fx_died, fx_Resurrection; // effects on the hero: while it lies there, and when it returns

private:
    void OnStart() override;
    void OnAfterFrame() override;
    void OnDisable() override { EndDeath(); }
    void OnDestroy() override { HidePanel(); }
    void EndDeath();
    void ShowReturn();
    void ShowPanel();
    void HidePanel();

    Ref<Character> owner_;
    Ref<DiedHelperControllerUI> panel_;
    Ref<GameObject> current_fx_died;
    bool hasReturned_ = false;
};

}
