#pragma once

#include "testing/client.h"

/// A way through the game in a player's words, one step a line:
///
///     player known                # or new: has no role yet; nobody: stands before the login
///     wait Main 30                # until that view shows, at most 30 s of game time
///     open Mail
///     open TipUseGet 1012         # with that thing from the player's bag, or with a text ("gold:500")
///     see txtTitle "Mail"         # a shown element of that id holds that text; without a text: it is there
///     type inputName "Anna"
///     click btnGet                # or what a label says: click "Lantern Harbour"
///     sent Mail.GetPrize          # the request left since the last line that asked
///     given gold:100,i_1012:3     # the server gives the player these
///     step 2                      # game time passes
///     scene WalkTest              # instead of all others
///     shot mail.png
///     screens folder              # a picture of every screen there is, without data of its own
///     close Mail
///
/// A tour that begins with `packs` goes through the update of the packs, with an empty cache; all others have the content of
/// the source tree at once.
///
/// `clean` remembers what there is the first time, and later fails when a window has left something behind.
/// Besides: `language zh-CN` for the next player, `hold btnUp 2`, `drag list 0 -200`, `back`, `gone btnGet`, `restart` (the program ends
/// and starts again) and `server game silent`, with game, world, accounts or content, and silent, broken, failing or well. Game and world
/// may also be slow (their answers come when they are well again) or away (nobody reaches them until then). `wander 60 7` presses whatever
/// is there for 60 seconds, another way for each number: it finds what falls over or gets stuck.
class Tour {
public:
    struct Settings {
        /// Where pictures go; without a folder none is drawn.
        std::filesystem::path pictures {};
        std::function<void(const std::string& step)> said {};
        float width = 1280;
        /// In a window, frame by frame.
        bool isWatched = false;
    };

    /// Ends at the first step that fails, with its line and what was there instead.
    static void Play(const std::filesystem::path& file, const Settings& settings);
};
