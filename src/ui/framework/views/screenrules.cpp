#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "data/tables/language.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/mainroleopenvo.h"
#include "ui/common/notices/tipport.h"

// Screens that open as another one, or not at all. Features register their own rules beside their code.

namespace {

int32_t Guild()
{
    const auto user = DataPort::user->GetUser();
    return user ? user->gid : 0;
}

bool NeedsGuild()
{
    if (Guild() > 0)
        return true;
    TipPort::ViewSys(M::Language::DebugGet(378));
    return false;
}

/// The way to the costumes leads through the main role's window. With data, the fitting room itself opens.
const bool dressUp = MainController::OnOpening("DressUp", [](std::string& viewName, OpenOptions& options) {
    if (options.data)
        return true;
    viewName = "HeroUpgradeMainRole";
    options.data = MainRoleOpenVo::GetOpenList({ MainRoleOpenType::DRESS_UP });
    return true;
});

const bool enemies = MainController::OnOpening("GuildEnemyList", [](std::string&, OpenOptions&) { return NeedsGuild(); });

/// It has a map of its own that shows at once.
const bool stages = MainController::OnOpening("CopySelectV2", [](std::string&, OpenOptions& options) {
    options.isShowLoading = false;
    return true;
});

/// Its rooms belong to the guild fight: with data, that opens first.
const bool rooms = MainController::OnOpening("GuildFightPanelRoom", [](std::string& viewName, OpenOptions& options) {
    if (!NeedsGuild())
        return false;
    if (UIViewManager::HasPanelActiv("GuildFight"))
        options.parent = MainController::ContainerMiddle();
    else if (options.data)
        viewName = "GuildFight";
    return true;
});

}
