#pragma once

#include "platform/data.h"
#include "servers/archive.h"

#include <chrono>
#include <functional>
#include <map>
#include <optional>
#include <set>

namespace server {

/// All accounts of a world. Changes become valid with `Save`, which undoes them if they can't be written.
class AccountBook {
public:
    using Clock = std::chrono::steady_clock;

    /// The part of an account that is saved.
    struct Kept {
        std::string player; // the key of its game data, mostly the first name of the account
        std::string name, openid, salt, password, sessionkey, mobile, email;
        bool visitor = false; // a guest
        bool invited = false; // the host has given this account a password
        std::vector<std::string> devices; // digests of the secrets that its devices keep as cookies, the latest last
        int64_t made = 0; // when a client registered it, in seconds since 1970; 0 if the host or versions before 2026-12-30 created it
        int64_t guessedCodes = 0, guessedPasswords = 0; // when strangers' wrong codes and passwords no longer count, in seconds since 1970
        int64_t ownGuesses = 0; // the same for wrong passwords from the account's own devices

        bool operator==(const Kept&) const = default;
    };
    struct Account : Kept {
        /// When the account was last used.
        Clock::time_point seen = Clock::now();
        bool isHosts = false; // created by the servers themselves, such as "known"
        std::optional<Kept> kept; // the account as it was last saved, or nullopt

        /// The prefix of `password` while it is a random one from the host with which nobody has logged in yet.
        static constexpr std::string_view byChance = "by chance ";
        bool IsGiven() const { return password.starts_with(byChance); }
        /// Whether this is the secret of a device that has logged in to the account.
        bool Knows(const std::string& secret) const;
    };

    /// Stores the accounts in the archive, or only in memory if it is null.
    explicit AccountBook(Archive* archive);

    /// Finds an account other than `besides` by its name, mobile number or e-mail address, or returns null. The caller may change the
    /// account until the next `Save`.
    Account* Find(const std::string& name, const Account* besides = nullptr);
    Account* ByNumber(std::string_view openid) const;
    /// Returns the account with this player data, or null.
    const Account* Of(std::string_view player) const;
    /// All accounts, sorted by their numbers.
    const std::vector<std::unique_ptr<Account>>& All() const { return accounts_; }

    /// Returns the number of the next account. Accounts are numbered from 1 in the order in which they are created.
    int64_t NextNumber() const;

    /// Adds an account, and gives it a number and player data of its own.
    Account& Add(Account account);
    /// Removes accounts for which `isGone` returns true. The latest account always stays, so that its number isn't used again.
    void Remove(const std::function<bool(const Account&)>& isGone);
    /// Saves the accounts that have changed. If that fails, such as on a full disk, undoes the changes and throws.
    void Save();

private:
    std::string NewPlayer(std::string name) const;
    void Load();
    void TakeOldFile();
    Account& Take(const json::value& row);
    void Accept(Account& account);
    void Undo(const std::string& openid);
    void Forget(const Account& account);

    Archive* archive_;
    std::vector<std::unique_ptr<Account>> accounts_;
    std::set<std::string> touched_; // numbers of the accounts that may have changed since the last `Save`
    // Indexes of the accounts as they were last saved, since each request looks for one among hundreds.
    std::multimap<std::string, Account*, std::less<>> names_; // by name, mobile number and e-mail address
    std::map<std::string, Account*, std::less<>> players_;
};

}
