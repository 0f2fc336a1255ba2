#pragma once

#include "boot/role/rolenames.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A new name for the player. From level 30 on it takes a rename card. Opened with "init" it asks for the first one, which
/// is free.
class ResetName : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void onClickRank();
    void onClickSure();
    void onClickCancel();

    bool NeedsCard() const;
    bool checkItem();
    void CBHandler(const json::object& reply);
    void OfferCard();

    Ref<Input> resetName;
    Ref<Label> txtTip;
    Ref<Button> btnSure;
    std::optional<RoleNames> names;
    bool isInit = false;
};
