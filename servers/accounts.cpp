#include "servers/accounts.h"

#include "core/log.h"
#include "servers/game.h"
#include "servers/kept.h"
#include "platform/digest/digest.h"
#include "platform/machinetime.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/utf8.h"

#include <boost/algorithm/string.hpp>
#include <fmt/format.h>

#include <cmath>
#include <random>
#include <ranges>

namespace server {

namespace {

// Error codes of the account service. The client has a text for each.
enum Fault : int {
    Missing = 1001,
    WrongLogin = 1005,
    WrongCode = 1006,
    NameTaken = 1009,
    MobileTaken = 1010,
    EmailTaken = 1011,
    NoEmail = 1012,
    NoMobile = 1013,
    BadName = 1014,
    BadPassword = 1015,
    UnknownAccount = 1002,
    ManyCodes = 1008,
    TooMany = 1018,
    FullDisk = 1019,
    Wait = 1020 // the reply says in how many seconds to try again
};

constexpr std::string_view device = "device-"; // the prefix of the names of device cookies; the account's openid follows

std::string DeviceOf(const std::string& openid) { return fmt::format("{}{}", device, openid); }

std::string CookieOf(const http::Query& query, std::string_view name)
{
    const auto found = std::ranges::find(query.cookies, name, &std::pair<std::string, std::string>::first);
    return found == query.cookies.end() ? "" : found->second;
}

std::string RandomKey()
{
    static std::random_device source;
    std::string key;
    for (int i = 0; i < 4; ++i)
        key += fmt::format("{:08x}", source());
    return key;
}

bool IsName(const std::string& text)
{
    constexpr size_t longest = 100;
    return text.size() <= longest && values::IsVisible(text);
}

/// A limit for events over days or weeks: `most` at once, and another one after each pause. Its state is saved with the accounts, as hosts
/// often start their world anew each evening.
struct Quota {
    int64_t most, pause; // `pause` is in seconds

    /// Returns the new state after one more event. A state is the time at which all events so far are forgotten.
    int64_t After(int64_t last, int64_t now = std::time(nullptr)) const
    {
        const int64_t longest = most * pause;
        // limited, as the machine's clock may have been ahead then
        return last > now + longest ? now + longest : std::max(last, now) + pause;
    }
    /// Returns in how many seconds an event is allowed. `next` is the state that After has returned for this event.
    int64_t Wait(int64_t next) const { return std::max<int64_t>(0, next - std::time(nullptr) - most * pause); }
};
constexpr int64_t day = 86'400;
constexpr Quota codeGuesses { 10, day }; // wrong codes from strangers, for each account
constexpr Quota passwords { 60, 3600 }; // wrong passwords, for each account; those from its own devices are counted separately
/// Accounts that are registered on other machines than the host's, for each world. As a person may have all of them, each has only a
/// hundredth of what players share (platform/commons.h). docs/hosting.md tells hosts the numbers.
constexpr Quota newAccounts { 100, 7 * day };

std::string HashPassword(const std::string& password, const std::string& salt)
{
    std::string sealed = salt + password;
    for (int i = 0; i < 1000; ++i)
        sealed = digest::Sha256(salt + sealed);
    return sealed;
}

/// A quick hash for random passwords from the host. Nobody can guess these, so strangers may try without a limit, and each try must cost
/// next to nothing. A limit would let them lock out the friend who has the password.
std::string HashRandomPassword(const std::string& password, const std::string& salt)
{
    return fmt::format("{}{}", AccountBook::Account::byChance, digest::Sha256(salt + password));
}

}

const std::map<std::string, Accounts::Action, std::less<>>& Accounts::Actions()
{
    static const std::map<std::string, Action, std::less<>> actions {
        { "User2.login", &Accounts::LogInWithPassword },
        { "User2.checkName", &Accounts::CheckFree },
        { "User2.checkMail", &Accounts::CheckFree },
        { "User2.checkMobile", &Accounts::CheckFree },
        { "User2.checkName2", &Accounts::CheckKnown },
        { "User2.checkToken", &Accounts::CheckCode },
        { "User2.checkToken2", &Accounts::CheckCode },
        { "User2.token", &Accounts::SendCode },
        { "User2.token3", &Accounts::SendCode },
        { "User2.token2", &Accounts::SendCodeToNumber },
        { "User2.register", &Accounts::Register },
        { "User2.register2", &Accounts::RegisterMobile },
        { "User2.register1", &Accounts::RegisterVisitor },
        { "User2.resetPass", &Accounts::ResetPassword },
        { "User2.changePass", &Accounts::ChangePassword },
        { "User2.changeName", &Accounts::ChangeName },
        { "User2.boundEmail", &Accounts::BindEmail },
        { "User2.boundMobile", &Accounts::BindMobile },
        { "User2.unBoundMobile", &Accounts::UnbindMobile },
        { "User.login", &Accounts::LogInWithPassword },
        { "User.register", &Accounts::Register },
        { "User.register1", &Accounts::RegisterVisitor },
        { "User.boundEmail", &Accounts::BindEmail },
        { "SDK.login", &Accounts::PublisherLogin },
        { "Client.err", &Accounts::TakeReport },
    };
    return actions;
}

json::object Accounts::Answer(const http::Query& query)
{
    const auto action = Actions().find(query["api"]);
    if (action == Actions().end())
        return { { "err", "unknown action" }, { "code", 0 } };
    cookies_.clear();
    json::object reply;
    try {
        try {
            for (const char* name : { "username", "username2", "email", "mobile", "openid" })
                if (!IsName(query[name]))
                    throw Refused { BadName, "this name can't be used" };
            if (const std::string email = query["email"];
                // other texts could be the name of another account, and accounts are found by either
                !email.empty() && email.find('@') == email.npos)
                throw Refused { BadName, "this is no e-mail address" };
            reply = (this->*action->second)(query);
        } catch (const Refused& refused) {
            reply = { { "err", refused.text }, { "code", refused.code } };
            if (refused.seconds > 0)
                reply["seconds"] = int64_t(std::ceil(refused.seconds));
            if (refused.isWithHost)
                reply["isWithHost"] = true;
        }
        book_.Save(); // also the counts of wrong passwords and codes
        return reply;
    } catch (const store::Fault& fault) {
        spdlog::error("an account can't be saved: {}", fault.what());
        return { { "err", Say(WhyNotKept(fault)) }, { "code", int(FullDisk) } };
    }
}

std::optional<std::string> Accounts::WhoIs(const std::string& openid, const std::string& sessionkey)
{
    Account* account = book_.ByNumber(openid);
    if (!account || sessionkey.empty() || account->sessionkey != sessionkey)
        return std::nullopt;
    account->seen = Clock::now();
    return account->player;
}

bool Accounts::IsFromDeviceOf(const Account& account, const http::Query& query) const
{
    return (account.isHosts && IsFromHost(query)) || account.Knows(CookieOf(query, DeviceOf(account.openid)));
}

// This is called before any budget is checked, so it must cost next to nothing, however many cookies a client makes up.
std::string Accounts::PayerOf(const http::Query& query) const
{
    constexpr int most = 20;
    int looked = 0;
    for (const auto& [name, secret] : query.cookies) {
        if (!name.starts_with(device) || ++looked > most)
            continue;
        const Account* account = book_.ByNumber(std::string_view(name).substr(device.size()));
        if (account && account->Knows(secret))
            return account->player;
    }
    return std::string(Budget::strangers);
}

bool Accounts::IsInvited(std::string_view player) const
{
    const Account* account = book_.Of(player);
    return account && account->invited;
}

json::object Accounts::LogIn(const std::string& name, const std::string& password)
{
    Account* known = book_.Find(name);
    Account& account = known ? *known : Add(name, password);
    account.isHosts = true;
    json::object entered = Enter(account);
    book_.Save();
    return entered;
}

void Accounts::Renew(const std::string& name, const std::string& password)
{
    if (!IsName(name))
        throw std::invalid_argument("this name can't be used");
    Account* known = book_.Find(name);
    if (known && known->name != name)
        // it may belong to a stranger
        throw std::invalid_argument(fmt::format("this is the address or number of the account {}", known->name));
    const auto isAlike = [&name](const auto& account) { return boost::algorithm::iequals(account->name, name); };
    if (const auto alike = std::ranges::find_if(book_.All(), isAlike); !known && alike != book_.All().end())
        // a second account with nearly the same name would only confuse
        throw std::invalid_argument(fmt::format("the account is called {}", (*alike)->name));
    Account& account = known ? *known : Add(name, password);
    SetPassword(account, password);
    account.password = HashRandomPassword(password, account.salt);
    account.invited = true;
    book_.Save();
    if (changed)
        changed(account.player);
}

json::object Accounts::LogInWithPassword(const http::Query& query) { return Enter(Entered(query), query); }

/// Checks for the registration form that no account uses this name, address or number yet.
json::object Accounts::CheckFree(const http::Query& query)
{
    RequireFree(query["username"], NameTaken);
    RequireFree(query["email"], EmailTaken);
    RequireFree(query["mobile"], MobileTaken);
    return {};
}

/// Refuses the request if there is no account with this name.
json::object Accounts::CheckKnown(const http::Query& query)
{
    Require(query["username"]);
    return {};
}

/// Refuses the request if its verification code is wrong.
json::object Accounts::CheckCode(const http::Query& query)
{
    RequireCode(query, query["mobile"].empty() ? "username" : "mobile");
    return {};
}

/// Creates a verification code for an account. Unless the host passes codes on, the account needs an e-mail address or phone number.
json::object Accounts::SendCode(const http::Query& query)
{
    const Account& account = Require(query["username"]);
    const bool byEmail = query["api"] == "User2.token";
    if (!HasOthers() && (byEmail ? account.email : account.mobile).empty())
        throw Refused { byEmail ? NoEmail : NoMobile, "nowhere to send it to" };
    return NewCode(query, query["username"]);
}

/// Creates a verification code for a phone number, which needn't belong to an account yet.
json::object Accounts::SendCodeToNumber(const http::Query& query) { return NewCode(query, query["mobile"]); }

/// Registers an account. If the name has the same password already, the client only missed the first answer, and is logged in.
json::object Accounts::Register(const http::Query& query)
{
    if (query["username"].size() < 4)
        throw Refused { BadName, "the name is too short" };
    if (book_.Find(query["username"])) {
        try {
            return LogInWithPassword(query);
        } catch (const Refused&) {
            throw Refused { NameTaken, "this is taken" };
        }
    }
    RequireFree(query["email"], EmailTaken);
    Account& account = AddForClient(query, query["username"], query["password"]);
    account.email = query["email"];
    return Enter(account, query);
}

json::object Accounts::RegisterMobile(const http::Query& query)
{
    RequireCode(query, "mobile");
    RequireFree(query["mobile"], MobileTaken);
    Account& account = AddForClient(query, query["mobile"], query["password"]);
    account.mobile = account.name;
    return Enter(account, query);
}

/// Registers a guest: an account with a made-up name and password, which the reply contains.
json::object Accounts::RegisterVisitor(const http::Query& query)
{
    const std::string password = RandomKey().substr(0, 8);
    int64_t number = book_.NextNumber(); // not the number of an earlier guest whose account was removed
    const auto isTaken = [&](const std::string& name) { return book_.Find(name) || (hasPlayed && hasPlayed(name)); };
    for (int64_t step = 1; isTaken(fmt::format("visitor{}", number)); step *= 2) // somebody may have registered hundreds of these names
        number += step;
    Account& account = AddForClient(query, fmt::format("visitor{}", number), password);
    account.visitor = true;
    json::object entered = Enter(account, query);
    entered["password"] = password;
    return entered;
}

json::object Accounts::ResetPassword(const http::Query& query)
{
    RequireCode(query, "username");
    Account& account = Require(query["username"]);
    SetPassword(account, query["password"]);
    std::erase_if(codes_, [&](const Code& code) { return code.name == query["username"]; }); // each code resets only one password
    return NewSession(account, query);
}

/// Changes the password of an account. If the old password is wrong but the new one is right, an earlier request has changed it already,
/// and only its reply was lost.
json::object Accounts::ChangePassword(const http::Query& query)
{
    try {
        Account& account = Entered(query);
        SetPassword(account, query["password2"]);
    } catch (const Refused& refused) {
        if (refused.code != WrongLogin)
            throw;
        return LogInWithPassword(
            { query.path, { { "username", query["username"] }, { "password", query["password2"] } }, "", query.cookies });
    }
    return NewSession(Require(query["username"]), query);
}

/// Gives an account a new name, address and password. A guest's account thereby becomes an ordinary one.
json::object Accounts::ChangeName(const http::Query& query)
{
    Account& account = Entered(query);
    RequireFree(query["username2"], NameTaken);
    RequireFree(query["email"], EmailTaken);
    SetPassword(account, query["password2"]);
    account.name = query["username2"];
    account.email = query["email"];
    account.visitor = false;
    return NewSession(account, query);
}

json::object Accounts::BindEmail(const http::Query& query)
{
    Account& account = Entered(query);
    RequireFree(query["email"], EmailTaken, &account);
    account.email = query["email"];
    return {};
}

json::object Accounts::BindMobile(const http::Query& query)
{
    RequireCode(query, "mobile");
    Account& account = Entered(query);
    RequireFree(query["mobile"], MobileTaken, &account);
    account.mobile = query["mobile"];
    account.visitor = false;
    return {};
}

json::object Accounts::UnbindMobile(const http::Query& query)
{
    RequireCode(query, "mobile");
    Account& account = Require(query["mobile"]);
    account.mobile.clear();
    return {};
}

/// Logs in with the account of a publisher. There is no real publisher here, so the session key is right when it is "sealed" and the user's
/// name. Worlds with other players refuse such logins, as anybody could make up a key.
json::object Accounts::PublisherLogin(const http::Query& query)
{
    if (HasOthers())
        throw Refused { WrongLogin, "no publisher knows this world" };
    const std::string user = query["openid"];
    if (query["sessionkey"] != "sealed " + user)
        return { { "err", "not confirmed" }, { "code", "-1" } };
    const std::string name = "publisher " + user;
    const json::object entered = Enter(book_.Find(name) ? *book_.Find(name) : Add(name, RandomKey()));
    return { { "openid", entered.at("uid") }, { "sessionkey", entered.at("sessionkey") } };
}

/// Logs an error report from a client. Its text is a Base64 field between others that identify the sender.
json::object Accounts::TakeReport(const http::Query& query)
{
    constexpr size_t place = 5, longest = 500;
    ++reportCount_;
    const std::vector<std::string> fields = values::SplitAll(query["msg"], '|');
    std::string text = query["msg"];
    try {
        text = digest::FromBase64(fields.at(place));
    } catch (const std::exception&) { // the report has another format, and is logged as it is
    }
    spdlog::error("a client reports an error: {}", text.substr(0, longest));
    return {};
}

/// Returns the account with this name, or refuses the request if there is none.
AccountBook::Account& Accounts::Require(const std::string& name)
{
    if (Account* account = book_.Find(name))
        return *account;
    throw Refused { UnknownAccount, "there is no such account" };
}

/// Returns the account that the request names, if its password is right. Too many wrong passwords make the client wait, except for a random
/// one from the host, which nobody can guess.
AccountBook::Account& Accounts::Entered(const http::Query& query)
{
    const Refused wrong { WrongLogin, "wrong account name or password" };
    Account* account = book_.Find(query["username"]);
    // In worlds with other players, the public password of accounts like "known" works only on the host's own machine.
    const bool isKnownToAll = account && HasOthers() && account->isHosts && query["password"] == password && !IsFromHost(query);
    if (!account || isKnownToAll)
        throw wrong;
    if (account->IsGiven()) {
        if (HashRandomPassword(query["password"], account->salt) != account->password)
            throw wrong;
        // The slow hash protects the password in copies of the world's files. From now on, tries are limited, but those of strangers don't
        // hold up this device, which gets a secret of its own.
        account->password = HashPassword(query["password"], account->salt);
        return *account;
    }
    const bool isOwn = IsFromDeviceOf(*account, query);
    int64_t& last = isOwn ? account->ownGuesses : account->guessedPasswords;
    const int64_t next = passwords.After(last);
    if (const int64_t pause = passwords.Wait(next); pause > 0)
        throw Refused { Wait, "too many wrong passwords", double(pause) };
    const bool isRight = HashPassword(query["password"], account->salt) == account->password;
    // right passwords on new devices count, too, as checking them takes the thread as long
    if (!isRight || (HasOthers() && !isOwn))
        last = next;
    if (!isRight)
        throw wrong;
    return *account;
}

AccountBook::Account& Accounts::Add(std::string name, const std::string& password)
{
    if (name.empty())
        throw Refused { BadName, "the name is empty" };
    Account account;
    SetPassword(account, password);
    account.name = std::move(name);
    return book_.Add(std::move(account));
}

AccountBook::Account& Accounts::AddForClient(const http::Query& query, std::string name, const std::string& password)
{
    CheckPassword(password);
    const bool isLimited = !IsFromHost(query);
    if (HasOthers()) {
        RemoveUnplayed();
        if (isLimited && !HasRoom()) // asked before `Add`, as hashing the password takes long
            throw Refused { .code = TooMany, .text = "this world has enough accounts", .isWithHost = true };
    }
    Account& account = Add(std::move(name), password);
    if (isLimited)
        account.made = std::time(nullptr);
    return account;
}

/// Returns whether clients may register another account. Their number is limited, as accounts that are played are never removed. The host
/// can always add more.
bool Accounts::HasRoom() const
{
    const int64_t now = std::time(nullptr);
    int64_t last = 0;
    for (const auto& account : book_.All())
        // a time in the future is wrong: the machine's clock was ahead
        if (account->made > 0 && account->made <= now && !account->invited)
            last = newAccounts.After(last, account->made);
    return newAccounts.Wait(newAccounts.After(last)) <= 0;
}

/// Removes accounts that nobody plays. Their logins end, too: the next account of the same name has the same player data, and somebody who
/// is still connected could play it.
void Accounts::RemoveUnplayed()
{
    const auto last = Clock::now() - unused;
    std::vector<std::string> removed;
    const auto isGone = [&](const Account& account) {
        const bool isUnused = !account.isHosts && !account.invited && account.seen < last && !hasRole(account.player);
        if (isUnused)
            removed.push_back(account.player);
        return isUnused;
    };
    if (hasRole)
        book_.Remove(isGone);
    if (changed)
        std::ranges::for_each(removed, changed);
}

/// Throws if an account other than `own` uses this name, number or address. An account that was registered by phone has its number as its
/// name, too.
void Accounts::RequireFree(const std::string& name, int code, const Account* own)
{
    if (book_.Find(name, own))
        throw Refused { code, "this is taken" };
}

/// Returns the code that was sent to this client for that name, or null.
Accounts::Code* Accounts::CodeFor(const http::Query& query, const std::string& name)
{
    const std::string ticket = CookieOf(query, "ticket");
    const auto known = std::ranges::find_if(codes_, [&](const Code& each) { return each.ticket == ticket && each.name == name; });
    return known == codes_.end() ? nullptr : &*known;
}

// A client that got a code within the last minute gets no other one, as the login screens wait as long before they allow another request.
json::object Accounts::NewCode(const http::Query& query, const std::string& name)
{
    constexpr auto pause = std::chrono::seconds(55);
    if (!HasOthers())
        return { { "token", code } };
    const json::object withHost { { "isWithHost", true } };
    const auto now = Clock::now();
    std::erase_if(codes_, [now](const Code& each) { return each.end < now; });
    std::string ticket = CookieOf(query, "ticket");
    const Code* known = CodeFor(query, name);
    if (known && now < known->made + pause)
        return withHost;
    const Account* account = book_.Find(name);
    // whose limit the new code counts against
    const std::string payer = account && IsFromDeviceOf(*account, query) ? account->player : std::string(Budget::strangers);
    if (!budget_.Pay(payer, Budget::Codes, MachineTime()))
        throw Refused { ManyCodes, "too many codes were sent" };
    if (known)
        codes_.erase(codes_.begin() + (known - codes_.data()));
    if (std::ranges::find(codes_, ticket, &Code::ticket) == codes_.end()) // a ticket that the client has made up is replaced
        cookies_.emplace_back("ticket", ticket = RandomKey());
    static std::random_device source;
    const std::string text = fmt::format("{:04}", std::uniform_int_distribution(0, 9'999)(source)); // the login screens take four digits
    codes_.push_back({ ticket, name, text });
    tellHost(name, text);
    return withHost;
}

/// Checks a verification code. Requests without a valid ticket are refused and not counted. Wrong codes with a ticket are counted for each
/// account, or else somebody would find a code by requesting many. Those from strangers have a count of their own, which is saved with the
/// account.
void Accounts::CheckCodeOf(const http::Query& query, const std::string& name)
{
    Code* known = CodeFor(query, name);
    if (!known || known->end < Clock::now() || known->triesLeft <= 0)
        throw Refused { WrongCode, "the code is wrong" };
    Account* account = book_.Find(name);
    const bool isStrangers = account && !IsFromDeviceOf(*account, query);
    const int64_t guessed = isStrangers ? codeGuesses.After(account->guessedCodes) : 0;
    // Without an account, the key gets a prefix, so that it can't be equal to the number of some account.
    const std::string payer = account ? account->openid : "new " + name;
    if (isStrangers ? codeGuesses.Wait(guessed) > 0 : budget_.Wait(payer, Budget::Guesses, MachineTime()) > 0)
        throw Refused { TooMany, "too many wrong codes for this account" };
    if (known->text == query["token"])
        return;
    --known->triesLeft;
    if (isStrangers)
        account->guessedCodes = guessed;
    else
        budget_.Pay(payer, Budget::Guesses, MachineTime());
    throw Refused { WrongCode, "the code is wrong" };
}

/// Throws unless the request has a valid code for the name or number in this parameter.
void Accounts::RequireCode(const http::Query& query, std::string_view parameter)
{
    if (HasOthers())
        CheckCodeOf(query, query[parameter]);
    else if (query["token"] != code)
        throw Refused { WrongCode, "the code is wrong" };
}

/// Returns the reply to a successful login.
json::object Accounts::Enter(Account& account)
{
    if (account.sessionkey.empty())
        account.sessionkey = RandomKey();
    json::object entered { { "uid", account.openid }, { "sessionkey", account.sessionkey }, { "username", account.name },
        { "mobile", account.mobile.empty() ? "0" : account.mobile }, { "email", account.email } };
    if (account.visitor)
        entered["YK"] = 1; // tells the client that this is a guest's account
    return entered;
}

json::object Accounts::Enter(Account& account, const http::Query& query)
{
    // twice as many new devices as can log in at once
    constexpr size_t mostDevices = 2 * passwords.most;
    account.seen = Clock::now();
    if (const std::string cookie = DeviceOf(account.openid); !account.Knows(CookieOf(query, cookie))) {
        const std::string secret = RandomKey();
        cookies_.emplace_back(cookie, secret);
        account.devices.push_back(digest::Sha256(secret));
        if (account.devices.size() > mostDevices)
            account.devices.erase(account.devices.begin());
    }
    return Enter(account);
}

json::object Accounts::NewSession(Account& account, const http::Query& query)
{
    const json::object entered = Enter(account, query);
    book_.Save(); // if this throws, all earlier logins stay valid
    if (changed)
        changed(account.player);
    return { { "uid", entered.at("uid") }, { "sessionkey", entered.at("sessionkey") } };
}

/// Throws if this can't be a password.
void Accounts::CheckPassword(const std::string& password)
{
    constexpr size_t shortest = 6;
    if (password.size() < shortest)
        throw Refused { BadPassword, "the password is too short" };
    if (values::IsComposed(password))
        throw Refused { BadPassword, "the password was written with an input method" };
}

/// Gives an account another password, and ends all logins with the old one.
void Accounts::SetPassword(Account& account, const std::string& password)
{
    CheckPassword(password);
    account.sessionkey.clear(); // ends all logins with the old password
    account.devices.clear();
    account.guessedPasswords = account.ownGuesses = 0;
    account.salt = RandomKey();
    account.password = HashPassword(password, account.salt);
}

}
