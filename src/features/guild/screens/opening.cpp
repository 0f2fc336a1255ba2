#include "data/ports/dataport.h"
#include "data/ports/guild.h"
#include "data/ports/user.h"
#include "data/records/guild.h"
#include "data/records/user.h"
#include "data/tables/language.h"
#include "features/guild/screens/guildmain.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"

// Guild screens that open as another one, or not at all.

namespace {

bool IsInGuild()
{
    const auto member = DataPort::guild->GetMyMember();
    return member && member->gid != 0;
}

/// Somebody may have been let in meanwhile: the server knows. It is asked once for each opening.
void AskForGuilds(MainController& main, const Any& data)
{
    Request("Guild.open", { { "idstr", "" } }).Send(main, [data](MainController&, const json::object& reply) {
        if (reply.contains("user_guild") && IsInGuild())
            MainController::GuildEvent("GuildMember", data);
        else if (const json::value* guilds = reply.if_contains("guildlist")) {
            DataPort::guild->userGuildList.Replace(*guilds); // some may have been dissolved
            MainController::GuildEvent("GuildList", {});
        }
    });
}

/// Who has no guild gets the list of all, to choose one. A home that is open already only takes the argument.
const bool home = MainController::OnOpening("GuildMember", [](std::string&, OpenOptions& options) {
    if (!IsInGuild()) {
        if (const auto main = MainController::instance())
            AskForGuilds(*main, options.data);
        return false;
    }
    if (const auto open = GuildMain::instance(); open && open->view->Shown() && options.data)
        open->TakeArgument(options.data);
    return true;
});

bool NeedsGuild()
{
    if (const auto user = DataPort::user->GetUser(); user && user->gid > 0)
        return true;
    TipPort::ViewSys(M::Language::DebugGet(378));
    return false;
}

/// Battles lead back here, and somebody may have been removed from the guild meanwhile.
const bool enemies = MainController::OnOpening("GuildEnemyList", [](std::string&, OpenOptions&) { return NeedsGuild(); });
const bool war = MainController::OnOpening("GuildFight", [](std::string&, OpenOptions&) { return NeedsGuild(); });

/// Its rooms belong to the guild fight: with data, that opens first.
const bool rooms = MainController::OnOpening("GuildFightPanelRoom", [](std::string& viewName, OpenOptions& options) {
    if (!NeedsGuild())
        return false;
    if (UIViewManager::HasPanelActiv("GuildFight"))
        options.parent = MainController::ContainerMiddle();
    else if (options.data) {
        viewName = "GuildFight";
        options.parent = nullptr; // the caller named the layer of the rooms
    }
    return true;
});

}
