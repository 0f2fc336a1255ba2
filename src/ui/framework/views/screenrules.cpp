#include "data/heroes/mainroleopenvo.h"
#include "ui/framework/main/maincontroller.h"

// Screens that open as another one, or not at all. Features register their own rules beside their code.

namespace {

/// Opens the page for costumes in the main role's window. The fitting room itself opens only with data.
const bool dressUp = MainController::OnOpening("DressUp", [](std::string& viewName, OpenOptions& options) {
    if (options.data)
        return true;
    viewName = "HeroUpgradeMainRole";
    options.data = MainRoleOpenVo::GetOpenList({ MainRoleOpenType::DRESS_UP });
    return true;
});

/// This screen shows a map of its own at once, so there is no loading screen before it.
const bool stages = MainController::OnOpening("CopySelectV2", [](std::string&, OpenOptions& options) {
    options.isShowLoading = false;
    return true;
});

}
