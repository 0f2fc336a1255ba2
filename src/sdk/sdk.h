#pragma once

#include "platform/data.h"
#include "platform/orderedmap.h"

#include <functional>
#include <string>

class Component;
namespace http {
struct Reply;
}

/// The client of the account service, which keeps the accounts apart from the game servers. Answers reach the
/// component that asked, as long as it lives. A refusal carries "err" and a "code"; Code2Msg has the words for it.
class SDK {
public:
    using Done = std::function<void()>;
    using LoggedIn = std::function<void(const std::string& uid, const std::string& sessionkey)>;
    using VisitorMade
        = std::function<void(const std::string& uid, const std::string& sessionkey, const std::string& name, const std::string& password)>;
    using Failed = std::function<void(const json::object& failure)>;
    /// Who has the code after it was asked for. A service that can't send messages gives it back, or tells whoever keeps its world.
    struct SentCode {
        std::string text; // empty unless it was given back
        bool isWithHost = false;
    };
    using Sent = std::function<void(const SentCode& code)>;

    static void Login(Component& asks, const std::string& account, const std::string& password, LoggedIn success, Failed fail);
    static void Register(
        Component& asks, const std::string& account, const std::string& password, const std::string& email, LoggedIn success, Failed fail);
    /// With a mobile number and the code that was sent there.
    static void Register2(
        Component& asks, const std::string& mobile, const std::string& password, const std::string& token, LoggedIn success, Failed fail);
    static void RegisterVisitor(Component& asks, VisitorMade success, Failed fail);

    // Whether a name is free, whether it exists, and so on.
    static void CheckUserName(Component& asks, const std::string& account, Done success, Failed fail);
    static void CheckUserName2(Component& asks, const std::string& account, Done success, Failed fail);
    static void CheckMail(Component& asks, const std::string& email, Done success, Failed fail);
    static void CheckMobile(Component& asks, const std::string& mobile, Done success, Failed fail);
    static void CheckToken(Component& asks, const std::string& username, const std::string& token, Done success, Failed fail);
    static void CheckToken2(Component& asks, const std::string& mobile, const std::string& token, Done success, Failed fail);

    // Verification codes: to the account's e-mail address, to any mobile number, to the account's own.
    static void SendCode(Component& asks, const std::string& account, Sent success, Failed fail);
    static void SendCode2(Component& asks, const std::string& mobile, Sent success, Failed fail);
    static void SendCode3(Component& asks, const std::string& account, Sent success, Failed fail);

    static void ResetPassword(
        Component& asks, const std::string& account, const std::string& token, const std::string& newPwd, Done success, Failed fail);
    static void ChangePassword(Component& asks, const std::string& oldPwd, const std::string& newPwd, Done success, Failed fail);
    struct NewName {
        std::string username, pwd, username2, pwd2, email;
    };
    static void ChangeName(Component& asks, const NewName& change, Done success, Failed fail);
    static void BoundEmail(
        Component& asks, const std::string& account, const std::string& password, const std::string& email, Done success, Failed fail);
    static void BoundMobile(Component& asks, const std::string& account, const std::string& password, const std::string& mobile,
        const std::string& token, Done success, Failed fail);
    static void UnBoundMobile(Component& asks, const std::string& mobile, const std::string& token, Done success, Failed fail);

    /// The account of a login that was saved, as the service told of it last.
    static void Recall(const std::string& openid);
    /// The name under which the secrets keep what Recall reads.
    static constexpr auto factsKey = "AccountFacts";

    /// Tells the makers of the game about an error; the answer doesn't matter.
    static void LogErr(const std::string& openid, const std::string& text);
    /// Opens the user agreement in the system's browser.
    static bool OpenDeclare(); // false if the device has no browser

    /// The accounts that were used on this device with their passwords, the oldest first.
    static OrderedMap<std::string, std::string> getHistory();
    /// Makes it the newest, and the current one.
    static void addHistory(const std::string& name, const std::string& password);
    static void makeCurrent(const std::string& name, const std::string& password);
    static void removeHistory(const std::string& name);
    /// Notes which accounts of the list are guests, whose passwords nobody has seen.
    static void MarkGuest(const std::string& name, bool isGuest);
    static bool IsGuest(const std::string& name);
    /// After a change of password: wherever this device keeps the account's.
    static void changeHistory(const std::string& name, const std::string& password);
    static std::string currentAccount();
    static std::string currentPassword();

    static std::string Code2Msg(const json::object& failure);
    static std::string Code2Msg(std::string_view code);

    /// Calls `success` or `fail` for a reply of the service. Whatever is no success is a failure with a "code".
    static void Sort(const http::Reply& reply, const std::function<void(const json::object&)>& success, const Failed& fail);

    // The account that the service has confirmed last.
    static inline std::string account, mobile, email, username, uid, sessionKey;
    static inline bool isVisitor = false;
};
