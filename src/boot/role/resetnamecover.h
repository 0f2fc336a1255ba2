#pragma once

#include "boot/role/rolenames.h"
#include "platform/ui/widgets.h"

/// The dialog that asks a new player for the name of the main hero. It passes the name to the callback and stays open until the caller
/// closes it, so that the player can try another name after a refusal.
class ResetNameCover : public Box {
public:
    /// Returns the dialog of the scene, or null.
    static Ref<ResetNameCover> instance();
    void init();
    /// Opens the dialog. `callback` is called with a valid name; `cancelled` is called if the player closes the dialog instead.
    static void Open(std::function<void(const std::string& name)> callback, std::function<void()> cancelled = {});

private:
    void onClickRank(); // "rank" means random: it proposes a name
    void onClickSure();
    void onClickCancel();

    Ref<Input> resetName;
    std::optional<RoleNames> names; // loaded when the dialog is first opened
    std::function<void(const std::string&)> CB;
    std::function<void()> cancelled_;
};
