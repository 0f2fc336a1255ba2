#include "core/globaldata.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "platform/http/address.h"
#include "platform/values/lists.h"
#include "sdk/sdk.h"
#include "sdk/vessikarsdk.h"

// The preferences contain the names of accounts that were used in this window, such as "anna#@bert#". In earlier versions, a password
// followed "#". Passwords are now stored separately as secrets, with the key "account " and the name. All windows on this device share
// these secrets, so that a guest's account, whose password no player knows, can be used in any of them.

namespace {

constexpr std::string_view key = "AccountHistory";

// The beginnings of the keys of shared secrets, which are followed by an account's name: its password, and marks of guests and of accounts
// that were deleted from the list, as other windows may still have these in their preferences.
constexpr std::string_view secret = "account ", guest = "guest ", deleted = "deleted ";

/// Returns the secrets that all windows on this device share, as they are now.
store::Credentials& Shared() { return TheWorld().Get<store::SharedCredentials>().Latest(); }

std::string KeyOf(std::string_view kind, const std::string& name) { return std::string(kind) + name; }
std::string SecretOf(const std::string& name) { return KeyOf(secret, name); }

/// Escapes the characters that separate names in the list. All others stay, because earlier versions stored names unescaped.
std::string Escaped(std::string_view name)
{
    std::string escaped;
    for (const char letter : name)
        escaped += letter == '@' ? "%40" : letter == '#' ? "%23" : letter == '%' ? "%25" : std::string(1, letter);
    return escaped;
}

void WriteNames(const std::vector<std::string>& names)
{
    std::vector<std::string> entries;
    for (const std::string& name : names)
        entries.push_back(Escaped(name) + "#");
    Prefs().Set(key, json::value_from(values::Join(entries, "@")));
}

std::string Unescaped(std::string_view text)
{
    std::string name;
    for (size_t i = 0; i < text.size(); ++i) {
        const std::string_view code = text.substr(i, 3);
        const char letter = code == "%40" ? '@' : code == "%23" ? '#' : code == "%25" ? '%' : 0;
        name += letter ? letter : text[i];
        i += letter ? 2 : 0;
    }
    return name;
}

/// Returns the names of this window in the order of their use. Passwords that an earlier version stored in the preferences are moved to the
/// secrets. If the first window's preferences were damaged, the names are restored from the secrets, because a guest's password is stored
/// nowhere else.
std::vector<std::string> ReadNames()
{
    store::Credentials& shared = Shared();
    if (!Prefs().Has(key))
        return &shared == &Secrets() ? shared.Names(secret) : std::vector<std::string>();
    std::vector<std::string> names;
    bool hasPasswords = false;
    for (const std::string& entry : values::Split(Prefs().Get(key, ""), '@')) {
        const size_t end = entry.find('#');
        if (end == entry.npos)
            continue;
        names.push_back(Unescaped(entry.substr(0, end)));
        if (const std::string password = entry.substr(end + 1); !password.empty()) {
            shared.Set(SecretOf(names.back()), password);
            hasPasswords = true;
        }
    }
    if (hasPasswords)
        WriteNames(names);
    std::erase_if(names, [&](const std::string& name) { return !shared.Get(KeyOf(deleted, name)).empty(); });
    return names;
}

}

void SDK::makeCurrent(const std::string& name, const std::string& password)
{
    Prefs().Set("GameAccount", json::value_from(name));
    Secrets().Set("GamePassword", password);
}

OrderedMap<std::string, std::string> SDK::getHistory()
{
    const std::vector<std::string> own = ReadNames();
    const store::Credentials& shared = Shared();
    OrderedMap<std::string, std::string> history;
    for (const std::string& name : shared.Names(secret))
        if (std::ranges::find(own, name) == own.end())
            history[name] = shared.Get(SecretOf(name));
    for (const std::string& name : own)
        history[name] = shared.Get(SecretOf(name));
    return history;
}

std::string SDK::latestAccount()
{
    const std::vector<std::string> own = ReadNames();
    return own.empty() ? "" : own.back();
}

void SDK::shareHistory(const std::string& folder)
{
    store::Credentials old(folder);
    store::Credentials& shared = Shared();
    for (const std::string_view kind : { secret, guest })
        for (const std::string& name : old.Names(kind)) {
            if (shared.Get(KeyOf(kind, name)).empty())
                shared.Set(KeyOf(kind, name), old.Get(KeyOf(kind, name)));
            if (shared.IsSaved())
                old.Set(KeyOf(kind, name), "");
        }
}

void SDK::addHistory(const std::string& name, const std::string& password)
{
    store::Credentials& shared = Shared();
    shared.Set(SecretOf(name), password); // first, because nobody else knows a guest's password
    shared.Set(KeyOf(deleted, name), "");
    std::vector<std::string> names = ReadNames();
    std::erase(names, name);
    names.push_back(name);
    WriteNames(names);
    makeCurrent(name, password);
}

void SDK::removeHistory(const std::string& name)
{
    std::vector<std::string> names = ReadNames();
    std::erase(names, name);
    WriteNames(names);
    store::Credentials& shared = Shared();
    shared.Set(SecretOf(name), "");
    shared.Set(KeyOf(deleted, name), "1");
    MarkGuest(name, /*isGuest=*/false);
    Secrets().Set(factsKey, "");
    if (currentAccount() == name)
        makeCurrent("", "");
}

void SDK::MarkGuest(const std::string& name, bool isGuest) { Shared().Set(KeyOf(guest, name), isGuest ? "1" : ""); }
bool SDK::IsGuest(const std::string& name) { return !Shared().Get(KeyOf(guest, name)).empty(); }

void SDK::changeHistory(const std::string& name, const std::string& password)
{
    std::vector<std::string> names { name };
    // the current account can be in the list twice: with its name and with its phone number
    if (VessikarSDK::isLogin && currentAccount() == name)
        names.insert(names.end(), { username, mobile });
    for (const std::string& each : names)
        if (getHistory().Find(each))
            Shared().Set(SecretOf(each), password);
    if (currentAccount() == name)
        Secrets().Set("GamePassword", password);
}

std::string SDK::currentAccount() { return Prefs().Get("GameAccount", ""); }

std::string SDK::currentPassword()
{
    if (const std::string old = Prefs().Get("GamePassword", ""); !old.empty()) { // stored there by an earlier version
        Secrets().Set("GamePassword", old);
        Prefs().Remove("GamePassword");
    }
    return Secrets().Get("GamePassword");
}
