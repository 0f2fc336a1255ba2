#pragma once

#include "boot/role/rolenames.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The window in which the player chooses a new name. From RenameCardLevel on, that requires a rename card. If the window is opened with
/// "init" or by a mission, it asks for the first name, which is free.
class ResetName : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void onClickRank(); // "rank" means random: it proposes a name
    void onClickSure();
    void onClickCancel();

    bool NeedsCard() const;
    bool checkItem();
    void CBHandler(const json::object& reply);
    /// The ids of the messages for the reasons why a name is refused: bad length, forbidden word, taken, invalid, no rename card.
    using Reasons = std::array<int32_t, 5>;
    const Reasons& Texts() const;
    void Tell(int32_t reason);
    void OfferCard();

    Ref<Input> resetName;
    Ref<Label> txtTip;
    std::optional<RoleNames> names;
    Ptr<struct MissionResetName> mission; // the mission that asks for the name, or null
    bool isInit = false;
    bool isDone_ = false; // true when the player has the new name, so that the button has no effect while the window closes
};
