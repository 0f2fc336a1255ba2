#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/guild/screens/guildmain.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"

// Checks before guild screens open: some are replaced by another screen, or don't open at all.

namespace {

bool IsInGuild()
{
    const auto member = DataPort::guild->GetMyMember();
    return member && member->gid != 0;
}

/// The client thinks that the player has no guild. Asks the server, since a guild may have accepted an application; then opens the guild's
/// home or the list of guilds.
void AskForGuilds(MainController& main, const Any& data)
{
    // "idstr" is empty, so that no guild is left out
    Request("Guild.open", { { "idstr", "" } }).Send(main, [data](MainController&, const json::object& reply) {
        if (reply.contains("user_guild") && IsInGuild())
            MainController::GuildEvent("GuildMember", data);
        else if (const json::value* guilds = reply.if_contains("guildlist")) {
            DataPort::guild->userGuildList.Replace(*guilds); // replaces the whole list, because guilds may have been dissolved
            MainController::GuildEvent("GuildList", {});
        }
    });
}

/// Players without a guild get the list of guilds instead of the guild's home. If the home is open already, it only receives the new
/// argument.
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
    TipPort::ViewSys(M::Language::DebugGet(378)); // "Join a guild first."
    return false;
}

/// These screens open again after a battle, when the player may no longer be a member of the guild.
const bool enemies = MainController::OnOpening("GuildEnemyList", [](std::string&, OpenOptions&) { return NeedsGuild(); });
const bool war = MainController::OnOpening("GuildFight", [](std::string&, OpenOptions&) { return NeedsGuild(); });

/// The window of a city belongs to the map of the guild war. If the map is closed and there is an argument, the map opens first.
const bool rooms = MainController::OnOpening("GuildFightPanelRoom", [](std::string& viewName, OpenOptions& options) {
    if (!NeedsGuild())
        return false;
    if (UIViewManager::HasPanelActiv("GuildFight"))
        options.parent = MainController::ContainerMiddle();
    else if (options.data) {
        viewName = "GuildFight";
        options.parent = nullptr; // the caller has chosen a layer for the window, not for the map
    }
    return true;
});

}
