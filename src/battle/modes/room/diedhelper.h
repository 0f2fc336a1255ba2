#pragma once

#include "core/messagebus.h"
#include "platform/room/listener.h"
#include "platform/ui/widgets.h"

struct Base_relive;

namespace M::Battle {

class Character;
class DiedHelperController;
struct ResurrectionTimeMessage;

/// Returns the row with price and health of a player's revival with this number, from 1. The last row holds for all further ones.
Ptr<Base_relive> RevivalRow(int32_t number);

/// The panel on which a dead player requests a revival: free of charge, after a while or at once, or for money. Players who have no free
/// revival left and don't pay leave the battle.
class DiedHelperControllerUI : public Component {
public:
    /// Prepares the panel for a dead hero. `owner` is the number of its player, `ownerView` the id of its `RoomView`, and `price` what
    /// a paid revival costs.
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
    double returnAt_ = 0; // time at which the free revival is requested automatically; corrected by messages from the master
    std::optional<Type> asked_; // the request that the master hasn't answered yet
    bool isRefused_ = false; // true: the free revival was refused and isn't requested automatically again
};

/// Created in the room where a hero dies in a battle against a boss, and removed when the hero lives again. It shows all players that the
/// hero can be revived, and shows the panel to the hero's own player.
class DiedHelperController : public RoomListener {
public:
    /// The master's answer to a request. `result` is 0 if it was refused; then `error` is the reason.
    void RumqRPC_ResurrectionPlayer(uint8_t result, const std::string& error);

    std::function<void(uint8_t result, const std::string& error)> resurrectionPlayerResultsAction;
    int32_t freeTimes = 0, noFreeTimes = 0; // free revivals that are left, and paid ones that have been used, at the time of the death
    std::string fx_died, fx_Resurrection; // effects on the hero while it is dead, and at its revival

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
