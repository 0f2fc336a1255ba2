#pragma once

#include "boot/role/rolenames.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A new name for the player. From level 30 on it takes a rename card. Opened with "init" or by a mission it asks for the
/// first one, which is free.
class ResetName : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void onClickRank();
    void onClickSure();
    void onClickCancel();

    bool NeedsCard() const;
    bool checkItem();
    void CBHandler(const json::object& reply);
    /// What the player is told when a name doesn't do: bad length, forbidden, taken, refused, no card.
    using Reasons = std::array<int32_t, 5>;
    const Reasons& Texts() const;
    void Tell(int32_t reason);
    void OfferCard();

    Ref<Input> resetName;
    Ref<Label> txtTip;
    std::optional<RoleNames> names;
    Ptr<struct MissionResetName> mission; // that asks for the name, or null
    bool isInit = false;
    bool isDone_ = false; // the window closes
};
