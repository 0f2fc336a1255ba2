#pragma once

#include "platform/budget.h"
#include "platform/data.h"
#include "platform/http/server.h"
#include "servers/accountbook.h"

#include <functional>
#include <map>
#include <optional>

namespace server {

/// The account service, "?api=User2.login&username=...": accounts with their passwords, apart from the game.
/// No messages can be sent from here. So whoever keeps a world for others is told the verification codes, and passes them on. Without such
/// a host, as in tours, every code is 1234, and whoever asks for one is told.
///
/// A login leaves a secret on the device, as a cookie, until the account gets another password. What strangers try with an account's name
/// holds nobody up who comes from such a device.
class Accounts {
public:
    /// Tells the host a new code, and for which account or number it is.
    std::function<void(const std::string& name, const std::string& code)> tellHost;

    /// Whether the game server has a player for an account of that name, also when the account itself was lost. Guests get none of these
    /// names: only whoever registers such a name takes its player over.
    std::function<bool(const std::string& name)> hasPlayed;

    /// Whether somebody has made a role with this player data. Accounts without one make room for new ones, once they were away for an
    /// hour.
    std::function<bool(const std::string& player)> hasRole;

    /// Hears that an account with this player data has another password, with which all earlier logins end.
    std::function<void(const std::string& player)> changed;

    /// The path at which the windows of the host's own machine ask: everybody else's is "/accounts".
    std::string hostsPath;

    /// Kept with the players, or only in memory.
    explicit Accounts(Archive* archive = nullptr)
        : book_(archive)
    {
    }

    json::object Answer(const http::Query& query);
    /// The cookies that belong to the last answer.
    http::Values Cookies() { return std::exchange(cookies_, {}); }
    /// Whose player data somebody on this device has logged in to, or nobody's: then a stranger asks.
    std::string PayerOf(const http::Query& query) const;
    /// Whether the host has given this account a password: so it belongs to somebody whom the host knows.
    bool IsInvited(std::string_view player) const;
    /// Whose player data this login opens, if the session key is its own.
    std::optional<std::string> WhoIs(const std::string& openid, const std::string& sessionkey);
    /// Makes the account when it is missing, and logs it in.
    json::object LogIn(const std::string& name, const std::string& password);
    /// Gives the account another password, which was made by chance, or makes it. For the host, whom no client can disturb.
    void Renew(const std::string& name, const std::string& password);
    int32_t ReportCount() const { return reportCount_; }

    static constexpr std::string_view code = "1234";
    /// The password of "known" and the other accounts that each world has. Everybody can read it, so it opens them only to windows of the
    /// host's own machine.
    static constexpr std::string_view password = "lantern";

private:
    using Account = AccountBook::Account;
    using Clock = AccountBook::Clock;

    struct Refused {
        int code;
        std::string text;
        double seconds = 0; // until another try makes sense
        bool isWithHost = false; // who can help at once
    };
    /// A code works only together with the ticket that came with the answer to whoever has asked for it.
    struct Code {
        std::string ticket, name, text;
        Clock::time_point made = Clock::now(), end = made + std::chrono::minutes(10);
        int32_t triesLeft = 5;
    };
    using Action = json::object (Accounts::*)(const http::Query& query);

    static const std::map<std::string, Action, std::less<>>& Actions();

    json::object Login(const http::Query& query);
    json::object CheckFree(const http::Query& query);
    json::object CheckKnown(const http::Query& query);
    json::object CheckCode(const http::Query& query);
    json::object SendCode(const http::Query& query);
    json::object SendCodeToNumber(const http::Query& query);
    json::object Register(const http::Query& query);
    json::object RegisterMobile(const http::Query& query);
    json::object RegisterVisitor(const http::Query& query);
    json::object ResetPassword(const http::Query& query);
    json::object ChangePassword(const http::Query& query);
    json::object ChangeName(const http::Query& query);
    json::object BindEmail(const http::Query& query);
    json::object BindMobile(const http::Query& query);
    json::object UnbindMobile(const http::Query& query);
    json::object PublisherLogin(const http::Query& query);
    json::object TakeReport(const http::Query& query);

    Account& Require(const std::string& name);
    Account& Entered(const http::Query& query);
    Account& Add(std::string name, const std::string& password);
    /// The same for a client, as long as the world has room.
    Account& AddForClient(std::string name, const std::string& password);
    bool HasRoom();
    void MakeRoom();
    /// Whether strangers can't ask so: the device was logged in before, or is the host's, and the account one of those that each world has.
    bool IsFromDeviceOf(const Account& account, const http::Query& query) const;
    bool IsFromHost(const http::Query& query) const { return query.path == hostsPath; }
    /// Under what wrong codes for an account are counted: apart for its own devices.
    std::string TriesOf(const Account& account, const http::Query& query) const;
    void RequireFree(const std::string& name, int code, const Account* own = nullptr);
    Code* CodeFor(const http::Query& query, const std::string& name);
    /// Makes a code, and returns what is said to whoever asked for it.
    json::object NewCode(const http::Query& query, const std::string& name);
    void CheckCodeOf(const http::Query& query, const std::string& name);
    void RequireCode(const http::Query& query, std::string_view parameter);
    json::object Enter(Account& account);
    /// The same for a client, whose device gets a secret.
    json::object Enter(Account& account, const http::Query& query);
    /// After a new password: whoever has set it stays.
    json::object NewSession(Account& account, const http::Query& query);
    void SetPassword(Account& account, const std::string& password);

    int32_t reportCount_ = 0; // error reports received from clients
    AccountBook book_;
    Budget budget_;
    std::vector<Code> codes_;
    http::Values cookies_;
};

}
