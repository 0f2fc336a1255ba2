#include "boot/role/rolenames.h"
#include "features/social/model/renaming.h"
#include "platform/text/lines.h"
#include "servers/game.h"

namespace {

using server::Player;

/// Gives the player a new name. That is free below RenameCardLevel, and for the first name. Otherwise it costs a rename card.
const server::Answers answers {
    { "Main.ResetName", "rename text, isInit 0-1",
        [](Player& player, const json::object& params) -> json::object {
            // Spaces around a name are removed, as it would look the same as another player's.
            const std::string name(text::Trim(params.at("rename").as_string()));
            if (!RoleNames::Fits(name))
                return { { "ResetNameErr", 0 } }; // 0: bad length
            if (RoleNames().IsTextHasSensitiveKeyWord(name))
                return { { "ResetNameErr", 1 } }; // 1: a forbidden word
            json::object& naming = player.Notes("naming");
            const std::string looks = RoleNames::LooksOf(name);
            const bool isInit = params.at("isInit") != 0;
            const bool isFree = player.Has("lv") < RenameCardLevel || (isInit && !naming.contains("isDone"));
            // The name must not look like another player's. The player's present name is refused too, unless it is confirmed as the first
            // name.
            for (const auto& [uid, taken] : player.Names())
                if (uid == player.Uid() ? taken == name && !isInit : RoleNames::LooksOf(taken) == looks)
                    return { { "ResetNameErr", 2 } }; // 2: the name is taken
            if (!isFree)
                player.Take("i_1044:1"); // a rename card
            player.Record("user")["name"] = name;
            naming["isDone"] = true;
            player.Did("rename");
            return { { "rename", name } };
        } },
};

}
