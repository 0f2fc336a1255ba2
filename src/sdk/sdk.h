#pragma once

#include "platform/data.h"
#include "platform/orderedmap.h"

#include <functional>
#include <string>

class Component;
namespace http {
struct Reply;
}

/// The client of the account service, which stores accounts separately from the game servers. Replies are passed to the component that has
/// sent the request, as long as it exists. If the service refuses, the reply contains "err" and a "code"; Code2Msg returns the text for it.
class SDK {
public:
    using Done = std::function<void()>;
    using LoggedIn = std::function<void(const std::string& uid, const std::string& sessionkey)>;
    using VisitorMade
        = std::function<void(const std::string& uid, const std::string& sessionkey, const std::string& name, const std::string& password)>;
    using Failed = std::function<void(const json::object& failure)>;
    /// Where a verification code went. If the service can't send messages, it returns the code, or shows it to the host of the server.
    struct SentCode {
        std::string text; // the code, if the service has returned it
        bool isWithHost = false;
    };
    using Sent = std::function<void(const SentCode& code)>;

    static void Login(Component& asks, const std::string& account, const std::string& password, LoggedIn success, Failed fail);
    static void Register(
        Component& asks, const std::string& account, const std::string& password, const std::string& email, LoggedIn success, Failed fail);
    /// Registers an account with a phone number and the code that was sent there.
    static void Register2(
        Component& asks, const std::string& mobile, const std::string& password, const std::string& token, LoggedIn success, Failed fail);
    /// Creates a guest account, for which the service chooses name and password.
    static void RegisterVisitor(Component& asks, VisitorMade success, Failed fail);

    // Checks, for example whether a name is free, or whether an account exists.
    static void CheckUserName(Component& asks, const std::string& account, Done success, Failed fail); // succeeds if the name is free
    // succeeds if there is an account with this name
    static void CheckUserName2(Component& asks, const std::string& account, Done success, Failed fail);
    static void CheckMail(Component& asks, const std::string& email, Done success, Failed fail); // succeeds if no account has this address
    // succeeds if no account has this number
    static void CheckMobile(Component& asks, const std::string& mobile, Done success, Failed fail);
    /// Checks a code that was sent for an account.
    static void CheckToken(Component& asks, const std::string& username, const std::string& token, Done success, Failed fail);
    /// Checks a code that was sent to a phone number.
    static void CheckToken2(Component& asks, const std::string& mobile, const std::string& token, Done success, Failed fail);

    // Send a verification code: to the account's e-mail address, to any phone number, or to the account's phone number.
    static void SendCode(Component& asks, const std::string& account, Sent success, Failed fail);
    static void SendCode2(Component& asks, const std::string& mobile, Sent success, Failed fail);
    static void SendCode3(Component& asks, const std::string& account, Sent success, Failed fail);

    /// Sets a new password. `token` is a code that was sent for the account.
    static void ResetPassword(
        Component& asks, const std::string& account, const std::string& token, const std::string& newPwd, Done success, Failed fail);
    static void ChangePassword(Component& asks, const std::string& oldPwd, const std::string& newPwd, Done success, Failed fail);
    struct NewName {
        std::string username, pwd, username2, pwd2, email;
    };
    /// Gives the account a new name, password and mail address. A guest's account thereby becomes an ordinary one.
    static void ChangeName(Component& asks, const NewName& change, Done success, Failed fail);
    static void BoundEmail(
        Component& asks, const std::string& account, const std::string& password, const std::string& email, Done success, Failed fail);
    /// Connects a phone number with the account. This device then uses the number to log in.
    static void BoundMobile(Component& asks, const std::string& account, const std::string& password, const std::string& mobile,
        const std::string& token, Done success, Failed fail);
    /// Disconnects the phone number. From then on, the account is used with its name.
    static void UnBoundMobile(Component& asks, const std::string& mobile, const std::string& token, Done success, Failed fail);

    /// Restores the data of a saved login's account, as the service has sent it last, or only the account's name if the data is missing
    /// or damaged.
    static void Recall(const std::string& openid);
    /// The key of this data in the stored secrets.
    static constexpr auto factsKey = "AccountFacts";

    /// Reports an error to the developers of the game. The reply is ignored.
    static void LogErr(const std::string& openid, const std::string& text);
    /// Opens the user agreement in the system's browser. Returns false if there is none.
    static bool OpenDeclare();

    /// Returns the accounts that were used on this device, with their passwords: first those of other windows, then those of this one from
    /// the oldest to the latest.
    static OrderedMap<std::string, std::string> getHistory();
    /// Returns the account that was used last in this window and is still in the list, or an empty text.
    static std::string latestAccount();
    /// Moves the accounts that versions before 2026-12-31 stored in the folder of another window to those that all windows share.
    static void shareHistory(const std::string& folder);
    /// Adds an account as the newest one, and makes it the current one.
    static void addHistory(const std::string& name, const std::string& password);
    /// Stores the account that the login form shows and other forms use.
    static void makeCurrent(const std::string& name, const std::string& password);
    /// Deletes an account with its password from this device.
    static void removeHistory(const std::string& name);
    /// Stores which accounts in the list are guests. Their passwords are generated, so no player knows them.
    static void MarkGuest(const std::string& name, bool isGuest);
    static bool IsGuest(const std::string& name);
    /// Updates the password of an account wherever this device has stored it.
    static void changeHistory(const std::string& name, const std::string& password);
    static std::string currentAccount();
    static std::string currentPassword();

    /// Returns a text that tells the player why a request has failed.
    static std::string Code2Msg(const json::object& failure);
    /// Returns the text for an error code of the account service, or an empty text.
    static std::string Code2Msg(std::string_view code);

    /// Calls `success` or `fail` for a reply of the service. Everything that isn't a success becomes a failure with a "code".
    static void Sort(const http::Reply& reply, const std::function<void(const json::object&)>& success, const Failed& fail);

    // The account that the service has confirmed last.
    static inline std::string account, mobile, email, username, uid, sessionKey;
    static inline bool isVisitor = false;
};
