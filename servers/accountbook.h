#pragma once

#include "platform/data.h"
#include "servers/archive.h"

#include <chrono>
#include <functional>
#include <map>
#include <optional>
#include <set>

namespace server {

/// All accounts of a world. What has changed of them counts when it is saved, and is undone if it can't be.
class AccountBook {
public:
    using Clock = std::chrono::steady_clock;

    /// What is saved of an account.
    struct Kept {
        std::string player; // mostly the name it began with: the game's data stand under it
        std::string name, openid, salt, password, sessionkey, mobile, email;
        bool isVisitor = false;
        bool isInvited = false; // the host has given it a password
        std::vector<std::string> devices; // the digests of their secrets, the latest last
        int64_t made = 0; // by a client, in seconds since 1970; not known of those that the host or earlier versions made
        int64_t guessedCodes = 0, guessedPasswords = 0; // when the last wrong one of strangers is forgotten, in seconds since 1970
        int64_t ownGuesses = 0; // the same for passwords from the account's own devices

        bool operator==(const Kept&) const = default;
    };
    struct Account : Kept {
        Clock::time_point seen = Clock::now();
        bool isHosts = false; // made by the servers themselves
        std::optional<Kept> kept; // as it was last saved

        /// Begins what is kept of a password that the host has given, as long as nobody has logged in with it.
        static constexpr std::string_view byChance = "by chance ";
        bool IsGiven() const { return password.starts_with(byChance); }
        /// Whether the secret is that of a device on which somebody has logged in.
        bool Knows(const std::string& secret) const;
    };

    /// Kept with the players, or only in memory.
    explicit AccountBook(Archive* archive);

    /// By name, mobile number or e-mail address. Whoever finds an account may change it until all are saved.
    Account* Find(const std::string& name, const Account* besides = nullptr);
    Account* ByNumber(std::string_view openid) const;
    /// Returns the account with this player data, or null.
    const Account* Of(std::string_view player) const;
    /// Each has a larger number than those before it.
    const std::vector<std::unique_ptr<Account>>& All() const { return accounts_; }

    /// From 1, in the order in which accounts are made.
    int64_t NextNumber() const;

    /// Gives the account a number and player data of its own.
    Account& Add(Account account);
    /// The latest account stays, so that its number isn't given again.
    void Remove(const std::function<bool(const Account&)>& isGone);
    void Save();

private:
    std::string NewPlayer(std::string name) const;
    void Load();
    void TakeOldFile();
    Account& Take(const json::value& row);
    static json::object RowOf(const Kept& account);
    void Accept(Account& account);
    void Undo(const std::string& openid);
    void Forget(const Account& account);

    Archive* archive_;
    std::vector<std::unique_ptr<Account>> accounts_;
    std::set<std::string> touched_; // the numbers of those that may have changed since they were saved
    // There may be hundreds of accounts, and each request looks for one. These indices hold them as they were last saved.
    std::multimap<std::string, Account*, std::less<>> names_; // also mobile numbers and e-mail addresses
    std::map<std::string, Account*, std::less<>> players_;
};

}
