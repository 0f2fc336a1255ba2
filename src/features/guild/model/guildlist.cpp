#include "data/ports/dataport.h"
#include "data/ports/guild.h"
#include "data/records/guild.h"
#include "net/request.h"
#include "ui/framework/main/maincontroller.h"

namespace {

bool IsInGuild()
{
    const auto member = DataPort::guild->GetMyMember();
    return member && member->gid != 0;
}

/// Somebody may have been let in meanwhile: the server knows.
void AskForGuilds(MainController& main, const Any& data)
{
    Request("Guild.open", { { "idstr", "" } }).Send(main, [data](MainController&, const json::object& reply) {
        if (reply.contains("user_guild") && IsInGuild())
            MainController::GuildEvent("GuildMember", data);
        else if (reply.contains("guildlist"))
            MainController::GuildEvent("GuildList", {});
    });
}

/// Who has no guild gets the list of all, to choose one.
const bool hall = MainController::OnOpening("GuildMember", [](std::string&, OpenOptions& options) {
    if (IsInGuild())
        return true;
    if (const auto main = MainController::instance())
        AskForGuilds(*main, options.data);
    return false;
});

}
