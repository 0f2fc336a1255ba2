#pragma once

#include "platform/data.h"

#include <functional>
#include <string>
#include <string_view>

/// Whether the loading curtain is shown while a request is running.
enum class Curtain : uint8_t { Show, Hide };

/// The interface to the game's servers. Screens and other components use Request (net/request.h), which adds what they all need. Ports may
/// call `api` themselves.
class SocketController {
public:
    using Answered = std::function<void(const json::object& reply)>;
    using Refused = std::function<void(const json::object& reply, const std::string& error)>;

    /// Sends a request such as "Module.method". Before `callback` runs, the reply is loaded into the ports; before `errorCallBack` runs,
    /// the error is shown to the player.
    static void api(std::string_view name, json::object parms = {}, Answered callback = {}, Refused errorCallBack = {},
        Curtain curtain = Curtain::Show);
    /// Sends a message without a reply, for the frequent ones of the town. The player's identity isn't added.
    static void api2(std::string_view name, json::object parms = {});
    /// If an offline mode sets this, it can answer requests itself. It returns true for each request that it has handled.
    static std::function<bool(std::string_view name, const json::object& parms, const Answered& callback)> answersOffline;
    /// An offline mode may also set this, to change a reply before it is loaded.
    static std::function<void(json::object& reply)> changesReply;
    /// Adds data sets to the next request. Their names are keys of the reply.
    static void AddGetDbData(std::string_view name);
    static void AddGetDbData(const std::vector<std::string>& names);

    /// Connects to the world server, which has the accounts and the list of servers, and later to the chosen game server. `onConnect` runs
    /// once, when the connection is open, however many attempts that takes.
    static void connectWorld(Answered onConnect);
    static void connectGame(Answered onConnect);

    static void showLoading();
    static void hideLoading();
    /// Chooses the tips of the loading screens by the player's level.
    static void initLoadTip();

    /// Handles a reply: shows its error, or loads it into the ports. Also called for the login reply that was held back, and for replies
    /// that no server has sent.
    struct Result {
        bool success = true;
        std::string error;
    };
    static Result before(json::object& reply);

    /// Called in addition to showing the text of a "syserr" in a reply. The login screen and the options set these.
    static std::function<void()> loginFailed, logOut;
    /// Set by the login screen. Begins the login again when the connection to the world server was lost and is open again.
    static Answered loginAgain;

    /// True on battle servers, which show no dialogs.
    static bool isServerMode;
    /// Holds the login reply back in `updateData` until the assets are loaded. Then `before(updateData)` loads it.
    static bool isUpdateBlock;
    static json::object updateData;
};
