#pragma once

#include "boot/role/rolenames.h"
#include "platform/ui/widgets.h"

/// Asks a new player for the name of the main role. The name goes to whoever opened it; the dialog stays open until that
/// has worked, so that another name can be tried.
class ResetNameCover : public Box {
public:
    /// The one of the scene, or null.
    static Ref<ResetNameCover> instance();
    void init();
    /// Asks for a new player's name. `callback` gets a valid name; `cancelled` is called when the player closes the window instead.
    static void Open(std::function<void(const std::string& name)> callback, std::function<void()> cancelled = {});

private:
    void onClickRank();
    void onClickSure();
    void onClickCancel();

    Ref<Input> resetName;
    std::optional<RoleNames> names; // read when it opens for the first time
    std::function<void(const std::string&)> CB;
    std::function<void()> cancelled_;
};
