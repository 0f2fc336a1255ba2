#pragma once

#include "platform/sheet.h"
#include "testing/client.h"

namespace tour {
class Run;
}

/// A script that plays the game as a player would, with one step in each line:
///
///     player raised 42            # has what ordinary players have earned by that level
///     wait Main 30                # until that view is visible, at most 30 s of game time
///     open Mail
///     open TipUseGet thing 1012   # with a thing from the player's bag; or with a number or a text
///     see txtTitle "Mail"         # a visible element with that id contains the text; without a text, it only has to be there
///     type inputName "Anna"
///     click list[2]/btnGet        # in the second row; or what a label says: click "Lantern Harbour"
///     sent Mail.GetPrize id=7     # the client has sent this request since the last such line
///     step 2                      # 2 s of game time pass
///     shot mail.png
///     close Mail
///
/// `./play --words` prints all words. Features add their own (see testing/tourwords.h).
///
/// A tour also fails when Guard has caught an exception, or when the local game server had no answer to a request.
class Tour {
public:
    struct Settings {
        /// The folder for pictures. If it is empty, none are drawn.
        std::filesystem::path pictures {};
        std::function<void(const std::string& step)> said {};
        /// Called after each successful step, when nothing is moving any more.
        std::function<void(tour::Run& run)> looked {};
        /// Called for each fault on a screen. If this is null, the first faults end the tour.
        std::function<void(const std::string& fault)> found {};
        /// The size of the area on which screens are laid out: 1280 by 720 is 16:9.
        glm::vec2 sheet { Sheet::Width, Sheet::Height };
        /// The configuration file of servers that run elsewhere, in real time, so that several players can meet there. The words that read
        /// the servers' data don't work then.
        std::filesystem::path servers {};
        /// The player's language, such as "zh-CN". Texts that the tour clicks are translated; those that it expects on a screen aren't
        /// compared.
        std::string language {};
        /// Shows the tour in a window, frame by frame.
        bool isWatched = false;
    };

    /// Plays a tour. Throws at the first step that fails, with its line and what was there instead. In a document (".md"), the blocks that
    /// are marked as "tour" are played.
    static void Play(const std::filesystem::path& file, const Settings& settings);
    /// Returns the files of all tours in the source tree.
    static std::vector<std::filesystem::path> All();
};
