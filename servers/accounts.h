#pragma once

#include "platform/budget.h"
#include "platform/data.h"
#include "platform/http/server.h"
#include "servers/accountbook.h"

#include <array>
#include <functional>
#include <map>
#include <optional>

namespace server {

/// The account service, "?api=User2.login&username=...": accounts with their passwords, apart from the game.
///
/// It can't send messages. So in a world for others, the host is shown the verification codes and passes them on. In other worlds, such as
/// those of tours, every code is 1234, and the reply to the request contains it.
///
/// A login leaves a secret on the device, as a cookie that is valid until the account gets another password. Limits that strangers exhaust
/// by trying to get into an account don't hold up devices with such a secret.
class Accounts {
public:
    /// Shows the host a new verification code, and the account name or number that it is for. Null in worlds without other players.
    std::function<void(const std::string& name, const std::string& code)> tellHost;

    /// Returns whether the game server has data of a player with that account name, even if the account itself was lost. Guests never get
    /// such a name: only somebody who registers it takes over the player.
    std::function<bool(const std::string& name)> hasPlayed;

    /// Returns whether the owner of this player data has created a character. Accounts without one may be removed when they haven't been
    /// used for as long as `unused`.
    std::function<bool(const std::string& player)> hasRole;
    std::chrono::seconds unused = std::chrono::hours(1);

    /// Called when all earlier logins of the account with this player data end, as it gets another password or is removed.
    std::function<void(const std::string& player)> changed;

    /// The URL path that windows on the host's own machine use for their requests. All others use "/accounts".
    std::string hostsPath;

    /// Stores the accounts in the archive, or only in memory if it is null.
    explicit Accounts(Archive* archive = nullptr)
        : book_(archive)
    {
    }

    /// Runs the action that the parameter "api" names. If that fails, the reply contains only the error.
    json::object Answer(const http::Query& query);
    /// Returns the cookies to send with the last answer.
    http::Values Cookies() { return std::exchange(cookies_, {}); }
    /// Returns whose limits the request counts against (see `Budget`): the player of an account that has logged in on this device, or else
    /// `Budget::strangers`.
    std::string PayerOf(const http::Query& query) const;
    /// Whether the host has given this account a password. Then it belongs to somebody whom the host knows.
    bool IsInvited(std::string_view player) const;
    /// Returns the key of the account's player data, or nullopt if the session key is wrong.
    std::optional<std::string> WhoIs(const std::string& openid, const std::string& sessionkey);
    /// Logs an account in without checking its password, and creates it if it is missing. From then on, it counts as one of the
    /// accounts that each world has. Only the servers call this, not clients.
    json::object LogIn(const std::string& name, const std::string& password);
    /// Gives an account the new password that the world's host has asked for, and creates the account if it is missing. Throws if the
    /// name can't be used.
    void Renew(const std::string& name, const std::string& password);
    int32_t ReportCount() const { return reportCount_; }

    static constexpr std::string_view code = "1234";
    /// The password of the accounts that each world has, such as "known". It is public, so in worlds with other players it works only in
    /// windows on the host's own machine.
    static constexpr std::string_view password = "lantern";
    /// Those accounts of each world whose players begin as if they had played for weeks.
    static constexpr std::array<std::string_view, 6> playedForWeeks { "known", "known2", "known3", "known4", "known5", "known6" };

private:
    using Account = AccountBook::Account;
    using Clock = AccountBook::Clock;

    struct Refused {
        int code;
        std::string text;
        double seconds = 0; // until another attempt makes sense, or 0
        bool isWithHost = false; // the client tells the player to ask the host for help
    };
    /// A verification code. It is valid only together with the ticket, a cookie of the client that requested it.
    struct Code {
        std::string ticket, name, text;
        Clock::time_point made = Clock::now(), end = made + std::chrono::minutes(10);
        int32_t triesLeft = 5;
    };
    using Action = json::object (Accounts::*)(const http::Query& query);

    static const std::map<std::string, Action, std::less<>>& Actions();

    json::object LogInWithPassword(const http::Query& query);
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

    bool HasOthers() const { return tellHost != nullptr; } // whether the world has players on other machines than the host's
    Account& Require(const std::string& name);
    Account& Entered(const http::Query& query);
    Account& Add(std::string name, const std::string& password);
    /// Adds an account that a client registers. Throws if the world has no room for it.
    Account& AddForClient(const http::Query& query, std::string name, const std::string& password);
    bool HasRoom() const;
    void RemoveUnplayed();
    /// Whether the request comes from a device that has logged in to the account before. For the accounts that each world has, any window
    /// on the host's machine counts.
    bool IsFromDeviceOf(const Account& account, const http::Query& query) const;
    bool IsFromHost(const http::Query& query) const { return query.path == hostsPath; }
    void RequireFree(const std::string& name, int code, const Account* own = nullptr);
    Code* CodeFor(const http::Query& query, const std::string& name);
    /// Creates a verification code, and returns the reply to the client that requested it. In worlds without other players, the reply
    /// contains the code. Otherwise the host is shown it.
    json::object NewCode(const http::Query& query, const std::string& name);
    void CheckCodeOf(const http::Query& query, const std::string& name);
    void RequireCode(const http::Query& query, std::string_view parameter);
    json::object Enter(Account& account);
    /// Logs a client in, and gives its device a secret if it has none.
    json::object Enter(Account& account, const http::Query& query);
    /// Called after a change of the password. Ends all other logins, and returns the new session.
    json::object NewSession(Account& account, const http::Query& query);
    static void CheckPassword(const std::string& password);
    void SetPassword(Account& account, const std::string& password);

    int32_t reportCount_ = 0; // error reports received from clients
    AccountBook book_;
    Budget budget_;
    std::vector<Code> codes_;
    http::Values cookies_;
};

}
