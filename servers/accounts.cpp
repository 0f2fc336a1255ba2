#include "servers/accounts.h"

#include "core/log.h"
#include "servers/kept.h"
#include "platform/digest/digest.h"
#include "platform/machinetime.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/utf8.h"

#include <boost/algorithm/string.hpp>

#include <cmath>
#include <random>
#include <ranges>

namespace server {

namespace {

// The codes are part of the service; the client has a text for each.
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
    Wait = 1020 // with the number of seconds
};

constexpr size_t shortestPassword = 6;
constexpr std::string_view device = "device-"; // begins the names of their cookies; the account's openid follows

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

/// What may be done over weeks: `most` at once, and another one after each pause. It is kept with the accounts, as worlds start anew each
/// evening.
struct Quota {
    int64_t most, pause; // seconds

    /// `last` is the time when everything done so far is forgotten. Returns that time after one more.
    int64_t After(int64_t last, int64_t now = std::time(nullptr)) const
    {
        const int64_t longest = most * pause;
        return last > now + longest ? now + longest : std::max(last, now) + pause; // the machine's clock was ahead then
    }
    /// Returns in how many seconds one more is allowed, if `last` is what After returns for it.
    int64_t Wait(int64_t last) const { return std::max<int64_t>(0, last - std::time(nullptr) - most * pause); }
};
constexpr int64_t day = 86'400;
constexpr Quota codeGuesses { 10, day }; // by strangers, for each account
constexpr Quota passwords { 60, 3600 }; // wrong ones, for each account; those of its own devices apart
constexpr Quota newAccounts { 100, 7 * day }; // for each world

std::string Sealed(const std::string& password, const std::string& salt)
{
    std::string sealed = salt + password;
    for (int i = 0; i < 1000; ++i)
        sealed = digest::Sha256(salt + sealed);
    return sealed;
}

/// The same for a password that was made by chance. Strangers may try as often as they like, or they would keep out the friend whom it is
/// for: so a look at it must cost next to nothing.
std::string SealedFast(const std::string& password, const std::string& salt)
{
    return fmt::format("{}{}", AccountBook::Account::byChance, digest::Sha256(salt + password));
}

}

const std::map<std::string, Accounts::Action, std::less<>>& Accounts::Actions()
{
    static const std::map<std::string, Action, std::less<>> actions {
        { "User2.login", &Accounts::Login },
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
        { "User.login", &Accounts::Login },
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
                !email.empty() && email.find('@') == email.npos) // accounts are found by it, as by a name
                throw Refused { BadName, "this is no e-mail address" };
            reply = (this->*action->second)(query);
        } catch (const Refused& refused) {
            reply = { { "err", refused.text }, { "code", refused.code } };
            if (refused.seconds > 0)
                reply["seconds"] = int64_t(std::ceil(refused.seconds));
            if (refused.isWithHost)
                reply["isWithHost"] = true;
        }
        book_.Save(); // also that somebody has guessed
        return reply;
    } catch (const store::Fault& fault) {
        spdlog::error("an account can't be saved: {}", fault.what());
        return { { "err", WhyNotKept(fault) }, { "code", FullDisk } };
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

std::string Accounts::TriesOf(const Account& account, const http::Query& query) const
{
    return account.openid + (IsFromDeviceOf(account, query) ? " device" : "");
}

/// This is asked before anybody's budget is, so it must cost next to nothing, whatever cookies somebody makes up.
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
    return account && account->isInvited;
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
        throw std::invalid_argument(fmt::format("this is the address or number of the account {}", known->name)); // perhaps a stranger's
    const auto isAlike = [&name](const auto& account) { return boost::algorithm::iequals(account->name, name); };
    if (const auto alike = std::ranges::find_if(book_.All(), isAlike); !known && alike != book_.All().end())
        throw std::invalid_argument(fmt::format("the account is called {}", (*alike)->name)); // another one would help nobody
    Account& account = known ? *known : Add(name, password);
    SetPassword(account, password);
    account.password = SealedFast(password, account.salt);
    account.isInvited = true;
    book_.Save();
    if (changed)
        changed(account.player);
}

json::object Accounts::Login(const http::Query& query) { return Enter(Entered(query), query); }

json::object Accounts::CheckFree(const http::Query& query)
{
    RequireFree(query["username"], NameTaken);
    RequireFree(query["email"], EmailTaken);
    RequireFree(query["mobile"], MobileTaken);
    return {};
}

json::object Accounts::CheckKnown(const http::Query& query)
{
    Require(query["username"]);
    return {};
}

json::object Accounts::CheckCode(const http::Query& query)
{
    RequireCode(query, query["mobile"].empty() ? "username" : "mobile");
    return {};
}

json::object Accounts::SendCode(const http::Query& query)
{
    const Account& account = Require(query["username"]);
    const bool byEmail = query["api"] == "User2.token";
    if (!tellHost && (byEmail ? account.email : account.mobile).empty())
        throw Refused { byEmail ? NoEmail : NoMobile, "nowhere to send it to" };
    return NewCode(query, query["username"]);
}

json::object Accounts::SendCodeToNumber(const http::Query& query) { return NewCode(query, query["mobile"]); }

/// Registers an account. If the name has the same password already, the client only missed the first answer, and is logged in.
json::object Accounts::Register(const http::Query& query)
{
    if (query["username"].size() < 4)
        throw Refused { BadName, "the name is too short" };
    if (book_.Find(query["username"])) {
        try {
            return Login(query);
        } catch (const Refused&) {
            throw Refused { NameTaken, "this is taken" };
        }
    }
    RequireFree(query["email"], EmailTaken);
    Account& account = AddForClient(query["username"], query["password"]);
    account.email = query["email"];
    return Enter(account, query);
}

json::object Accounts::RegisterMobile(const http::Query& query)
{
    RequireCode(query, "mobile");
    RequireFree(query["mobile"], MobileTaken);
    Account& account = AddForClient(query["mobile"], query["password"]);
    account.mobile = account.name;
    return Enter(account, query);
}

json::object Accounts::RegisterVisitor(const http::Query& query)
{
    const std::string password = RandomKey().substr(0, 8);
    int64_t number = book_.NextNumber(); // never that of an earlier guest whose account was removed
    const auto isTaken = [&](const std::string& name) { return book_.Find(name) || (hasPlayed && hasPlayed(name)); };
    for (int64_t step = 1; isTaken(fmt::format("visitor{}", number)); step *= 2) // somebody may have taken hundreds in a row
        number += step;
    Account& account = AddForClient(fmt::format("visitor{}", number), password);
    account.isVisitor = true;
    json::object entered = Enter(account, query);
    entered["password"] = password;
    return entered;
}

json::object Accounts::ResetPassword(const http::Query& query)
{
    RequireCode(query, "username");
    Account& account = Require(query["username"]);
    SetPassword(account, query["password"]);
    std::erase_if(codes_, [&](const Code& code) { return code.name == query["username"]; }); // it opens nothing more
    return NewSession(account, query);
}

/// If the old password is wrong but the new one is right, it was changed already, and the answer was lost on the way.
json::object Accounts::ChangePassword(const http::Query& query)
{
    try {
        Account& account = Entered(query);
        SetPassword(account, query["password2"]);
    } catch (const Refused& refused) {
        if (refused.code != WrongLogin)
            throw;
        return Login({ query.path, { { "username", query["username"] }, { "password", query["password2"] } }, "", query.cookies });
    }
    return NewSession(Require(query["username"]), query);
}

json::object Accounts::ChangeName(const http::Query& query)
{
    Account& account = Entered(query);
    RequireFree(query["username2"], NameTaken);
    RequireFree(query["email"], EmailTaken);
    SetPassword(account, query["password2"]);
    account.name = query["username2"];
    account.email = query["email"];
    account.isVisitor = false;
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
    account.isVisitor = false;
    return {};
}

json::object Accounts::UnbindMobile(const http::Query& query)
{
    RequireCode(query, "mobile");
    Account& account = Require(query["mobile"]);
    account.mobile.clear();
    return {};
}

/// There is no publisher to ask, so a key is right when it is "sealed" and the user's name. Worlds with other players refuse such logins,
/// as anybody could make them up.
json::object Accounts::PublisherLogin(const http::Query& query)
{
    if (tellHost)
        throw Refused { WrongLogin, "no publisher knows this world" };
    const std::string user = query["openid"];
    if (query["sessionkey"] != "sealed " + user)
        return { { "err", "not confirmed" }, { "code", "-1" } };
    const std::string name = "publisher " + user;
    const json::object entered = Enter(book_.Find(name) ? *book_.Find(name) : Add(name, RandomKey()));
    return { { "openid", entered.at("uid") }, { "sessionkey", entered.at("sessionkey") } };
}

/// Clients encode what has happened, between fields that say who reports it.
json::object Accounts::TakeReport(const http::Query& query)
{
    constexpr size_t place = 5, longest = 500;
    ++reportCount_;
    const std::vector<std::string> fields = values::SplitAll(query["msg"], '|');
    std::string text = query["msg"];
    try {
        text = digest::FromBase64(fields.at(place));
    } catch (const std::exception&) { // somebody else's report
    }
    spdlog::error("a client reports an error: {}", text.substr(0, longest));
    return {};
}

AccountBook::Account& Accounts::Require(const std::string& name)
{
    if (Account* account = book_.Find(name))
        return *account;
    throw Refused { UnknownAccount, "there is no such account" };
}

AccountBook::Account& Accounts::Entered(const http::Query& query)
{
    Account* account = book_.Find(query["username"]);
    const bool isKnownToAll = account && tellHost && account->isHosts && query["password"] == password && !IsFromHost(query);
    if (!account || isKnownToAll)
        throw Refused { WrongLogin, "wrong account name or password" };
    const bool isOwn = IsFromDeviceOf(*account, query), isGiven = account->IsGiven(); // by the host: nobody can guess it
    int64_t& last = isOwn ? account->ownGuesses : account->guessedPasswords;
    const int64_t next = passwords.After(last);
    if (const int64_t pause = isGiven ? 0 : passwords.Wait(next); pause > 0)
        throw Refused { Wait, "too many wrong passwords", double(pause) };
    const bool isRight = (isGiven ? SealedFast : Sealed)(query["password"], account->salt) == account->password;
    if (!isGiven && (!isRight || (tellHost && !isOwn))) // a right one on a new device costs the thread as much
        last = next;
    if (!isRight)
        throw Refused { WrongLogin, "wrong account name or password" };
    if (isGiven)
        account->password = Sealed(query["password"], account->salt);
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

AccountBook::Account& Accounts::AddForClient(std::string name, const std::string& password)
{
    if (tellHost && password.size() >= shortestPassword && !HasRoom()) // which is known before the password is sealed
        throw Refused { .code = TooMany, .text = "this world has enough accounts", .isWithHost = true };
    Account& account = Add(std::move(name), password);
    account.made = std::time(nullptr);
    return account;
}

/// Returns whether clients may register another account. Each one that plays stays for good, and may use a share of everything. The host
/// can always make more.
bool Accounts::HasRoom()
{
    MakeRoom();
    const int64_t now = std::time(nullptr);
    int64_t last = 0;
    for (const auto& account : book_.All())
        if (account->made > 0 && account->made <= now && !account->isInvited) // the machine's clock may have been ahead
            last = newAccounts.After(last, account->made);
    return newAccounts.Wait(newAccounts.After(last)) <= 0;
}

void Accounts::MakeRoom()
{
    const auto anHourAgo = Clock::now() - std::chrono::hours(1);
    if (hasRole)
        book_.Remove([&](const Account& account) {
            return !account.isHosts && !account.isInvited && account.seen < anHourAgo && !hasRole(account.player);
        });
}

/// What only `own` uses is free for it: an account that was registered by phone has the number for its name.
void Accounts::RequireFree(const std::string& name, int code, const Account* own)
{
    if (book_.Find(name, own))
        throw Refused { code, "this is taken" };
}

/// Returns the code that the client was sent for that name, or null.
Accounts::Code* Accounts::CodeFor(const http::Query& query, const std::string& name)
{
    const std::string ticket = CookieOf(query, "ticket");
    const auto known = std::ranges::find_if(codes_, [&](const Code& each) { return each.ticket == ticket && each.name == name; });
    return known == codes_.end() ? nullptr : &*known;
}

/// Sends a new code, unless the client got one within the last minute: login screens wait as long before they ask again.
json::object Accounts::NewCode(const http::Query& query, const std::string& name)
{
    constexpr auto pause = std::chrono::seconds(55);
    if (!tellHost)
        return { { "token", code } };
    const json::object withHost { { "isWithHost", true } };
    const auto now = Clock::now();
    std::erase_if(codes_, [now](const Code& each) { return each.end < now; });
    std::string ticket = CookieOf(query, "ticket");
    const Code* known = CodeFor(query, name);
    if (known && now < known->made + pause)
        return withHost;
    const Account* account = book_.Find(name);
    const std::string payer = account && IsFromDeviceOf(*account, query) ? account->player : std::string(Budget::strangers);
    if (!budget_.Pay(payer, Budget::Codes, MachineTime()))
        throw Refused { ManyCodes, "too many codes were sent" };
    if (known)
        codes_.erase(codes_.begin() + (known - codes_.data()));
    if (std::ranges::find(codes_, ticket, &Code::ticket) == codes_.end()) // never one that a client has made up
        cookies_.emplace_back("ticket", ticket = RandomKey());
    static std::random_device source;
    const std::string text = fmt::format("{:04}", std::uniform_int_distribution(0, 9'999)(source)); // the screens take four digits
    codes_.push_back({ ticket, name, text });
    tellHost(name, text);
    return withHost;
}

/// Checks a code. Tries without a ticket aren't counted. Those with one are counted for each account, apart for its own devices: otherwise
/// somebody would find a code by asking for many.
void Accounts::CheckCodeOf(const http::Query& query, const std::string& name)
{
    Code* known = CodeFor(query, name);
    if (!known || known->end < Clock::now() || known->triesLeft <= 0)
        throw Refused { WrongCode, "the code is wrong" };
    Account* account = book_.Find(name);
    const bool isStrangers = account && !IsFromDeviceOf(*account, query);
    const std::string payer = account ? TriesOf(*account, query) : "new " + name; // which may look like that of an account
    const int64_t guessed = isStrangers ? codeGuesses.After(account->guessedCodes) : 0;
    if (codeGuesses.Wait(guessed) > 0 || budget_.Wait(payer, Budget::Guesses, MachineTime()) > 0)
        throw Refused { TooMany, "too many wrong codes for this account" };
    if (known->text == query["token"])
        return;
    --known->triesLeft;
    budget_.Pay(payer, Budget::Guesses, MachineTime());
    if (isStrangers)
        account->guessedCodes = guessed;
    throw Refused { WrongCode, "the code is wrong" };
}

/// The code must have been made for what the parameter names.
void Accounts::RequireCode(const http::Query& query, std::string_view parameter)
{
    if (tellHost)
        CheckCodeOf(query, query[parameter]);
    else if (query["token"] != code)
        throw Refused { WrongCode, "the code is wrong" };
}

json::object Accounts::Enter(Account& account)
{
    if (account.sessionkey.empty())
        account.sessionkey = RandomKey();
    json::object entered { { "uid", account.openid }, { "sessionkey", account.sessionkey }, { "username", account.name },
        { "mobile", account.mobile.empty() ? "0" : account.mobile }, { "email", account.email } };
    if (account.isVisitor)
        entered["YK"] = 1;
    return entered;
}

json::object Accounts::Enter(Account& account, const http::Query& query)
{
    constexpr size_t mostDevices = 2 * passwords.most; // twice as many as may come at once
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
    book_.Save(); // or else nobody's login ends
    if (changed)
        changed(account.player);
    return { { "uid", entered.at("uid") }, { "sessionkey", entered.at("sessionkey") } };
}

void Accounts::SetPassword(Account& account, const std::string& password)
{
    if (password.size() < shortestPassword)
        throw Refused { BadPassword, "the password is too short" };
    account.sessionkey.clear(); // whoever knew the old one is logged out
    account.devices.clear();
    account.guessedPasswords = account.ownGuesses = 0;
    account.salt = RandomKey();
    account.password = Sealed(password, account.salt);
}

}
