#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/mainroleopenvo.h"

// Screens that open as another one, or not at all. Features register their own rules beside their code.

namespace {

/// The way to the costumes leads through the main role's window. With data, the fitting room itself opens.
const bool dressUp = MainController::OnOpening("DressUp", [](std::string& viewName, OpenOptions& options) {
    if (options.data)
        return true;
    viewName = "HeroUpgradeMainRole";
    options.data = MainRoleOpenVo::GetOpenList({ MainRoleOpenType::DRESS_UP });
    return true;
});

/// It has a map of its own that shows at once.
const bool stages = MainController::OnOpening("CopySelectV2", [](std::string&, OpenOptions& options) {
    options.isShowLoading = false;
    return true;
});

}
