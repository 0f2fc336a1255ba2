#pragma once

#include "platform/data.h"

#include <functional>
#include <string>
#include <string_view>

/// Whether the loading curtain shows while a request waits.
enum class Curtain : uint8_t { Show, Hide };

/// The way to the game's servers. Screens and other components send a Request (net/request.h), which adds what
/// they all need; ports, which outlive no login, may call `api` themselves.
class SocketController {
public:
    using Answered = std::function<void(const json::object& reply)>;
    using Refused = std::function<void(const json::object& reply, const std::string& error)>;

    /// Sends a request, "Module.method". The reply is loaded into the ports before `callback` runs; an error is
    /// shown to the player before `errorCallBack` runs.
    static void api(std::string_view name, json::object parms = {}, Answered callback = {}, Refused errorCallBack = {},
        Curtain curtain = Curtain::Show);
    /// For the town's frequent messages: nothing is added, and nobody answers.
    static void api2(std::string_view name, json::object parms = {});
    /// An offline mode answers requests in the server's place: true when it has taken one.
    static std::function<bool(std::string_view name, const json::object& parms, const Answered& callback)> answersOffline;
    /// It may also change a reply before anything is loaded from it.
    static std::function<void(json::object& reply)> changesReply;
    /// The next request asks for these data sets too, named like reply keys.
    static void AddGetDbData(std::string_view name);
    static void AddGetDbData(const std::vector<std::string>& names);

    /// First the world server (account, list of servers), then the chosen game server. `onConnect` runs once, when
    /// the connection stands, however many tries that takes.
    static void connectWorld(Answered onConnect);
    static void connectGame(Answered onConnect);

    static void showLoading();
    static void hideLoading();
    /// Fills the tips of the loading screens for the player's level.
    static void initLoadTip();

    /// Loads a reply into the ports. Also for the held login reply and for replies that no server sent.
    struct Result {
        bool success = true;
        std::string error;
    };
    static Result before(json::object& reply);

    /// What "syserr" does besides showing its text; the login screen and the options say it.
    static std::function<void()> loginFailed, logOut;
    /// The login screen's: it begins the login anew when the world server was lost and is there again.
    static Answered loginAgain;

    /// A battle server shows no dialogs.
    static bool isServerMode;
    /// Holds the login reply back until the assets are there; then `before(updateData)` loads it.
    static bool isUpdateBlock;
    static json::object updateData;
};
