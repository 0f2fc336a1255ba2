#include "servers/accountbook.h"

#include "platform/digest/digest.h"
#include "servers/kept.h"

#include <fmt/format.h>

#include <ranges>

// The members are called as in the files of all worlds.
DESCRIBE(server::AccountBook::Kept, player, name, openid, salt, password, sessionkey, mobile, email, visitor, invited, devices, made,
    guessedCodes, guessedPasswords, ownGuesses)

namespace server {

namespace {

constexpr int64_t numbersBefore = 10'000; // account numbers begin above this one

/// The sort key of a decimal number in text form.
std::pair<size_t, std::string_view> BySize(std::string_view number) { return { number.size(), number }; }

}

AccountBook::AccountBook(Archive* archive)
    : archive_(archive)
{
    if (archive_)
        Load();
}

AccountBook::Account* AccountBook::ByNumber(std::string_view openid) const
{
    const auto found = std::ranges::lower_bound(accounts_, BySize(openid), {}, [](const auto& account) { return BySize(account->openid); });
    return found != accounts_.end() && (*found)->openid == openid ? found->get() : nullptr;
}

bool AccountBook::Account::Knows(const std::string& secret) const
{
    return !secret.empty() && std::ranges::find(devices, digest::Sha256(secret)) != devices.end();
}

AccountBook::Account* AccountBook::Find(const std::string& name, const Account* besides)
{
    const auto [first, last] = names_.equal_range(name);
    const auto found = std::find_if(first, last, [besides](const auto& each) { return each.second != besides; });
    if (found == last)
        return nullptr;
    touched_.insert(found->second->openid);
    return found->second;
}

const AccountBook::Account* AccountBook::Of(std::string_view player) const
{
    const auto account = players_.find(player);
    return account == players_.end() ? nullptr : account->second;
}

int64_t AccountBook::NextNumber() const
{
    return accounts_.empty() ? 1 : std::max<int64_t>(0, std::stoll(accounts_.back()->openid) - numbersBefore) + 1;
}

AccountBook::Account& AccountBook::Add(Account account)
{
    account.player = NewPlayer(account.name);
    account.openid = std::to_string(numbersBefore + NextNumber());
    touched_.insert(account.openid);
    return *accounts_.emplace_back(std::make_unique<Account>(std::move(account)));
}

void AccountBook::Remove(const std::function<bool(const Account&)>& isGone)
{
    if (accounts_.empty())
        return;
    std::set<std::string> forgotten;
    for (const auto& account : accounts_ | std::views::take(accounts_.size() - 1))
        if (isGone(*account))
            forgotten.insert(account->openid);
    std::vector<Archive::Entry> rows;
    for (const std::string& openid : forgotten)
        rows.push_back({ 0, Archive::Account, openid, "{}" });
    if (archive_ && !rows.empty())
        archive_->Write(rows);
    std::erase_if(accounts_, [&](const auto& account) {
        if (!forgotten.contains(account->openid))
            return false;
        Forget(*account);
        return true;
    });
}

/// Returns a key for the player data of a new account. No other account has it, even if that one was renamed since, and it contains no "@",
/// which marks data in other zones ("anna@2").
std::string AccountBook::NewPlayer(std::string name) const
{
    std::ranges::replace(name, '@', ' ');
    std::string player = name;
    for (int number = 2; players_.contains(player); ++number)
        player = fmt::format("{} {}", name, number);
    return player;
}

/// Reads all accounts from the archive or, if it has none, from the file of versions before 2026-12-29.
void AccountBook::Load()
{
    archive_->ReadAll(0, [this](const Archive::Entry& entry) {
        if (entry.part == Archive::Account)
            Accept(Take(ReadAgain(entry.Text())));
    });
    std::ranges::sort(accounts_, {}, [](const auto& account) { return BySize(account->openid); });
    if (accounts_.empty())
        TakeOldFile();
}

/// Takes over the accounts of versions before 2026-12-29, which kept all of them in one file.
void AccountBook::TakeOldFile()
{
    // Player data are found by the name of their account, so a new account with the same name gets them back.
    static constexpr std::string_view advice
        = "Put this file back from a copy of the world. Without one, delete it: whoever then makes an account "
          "of the same name has the same heroes again";
    const std::filesystem::path file = archive_->OldAccounts();
    if (std::filesystem::exists(file) && std::filesystem::is_empty(file))
        Blame(file, [] { throw std::runtime_error("it is empty"); }, [] { return std::string(advice); });
    const auto take = [this](const json::value& kept) {
        for (const json::value& row : kept.as_array())
            touched_.insert(Take(row).openid);
        Save();
    };
    ReadKept(file, take, advice);
}

/// Adds an account from its saved row.
AccountBook::Account& AccountBook::Take(const json::value& row)
{
    auto account = std::make_unique<Account>();
    FromJson(static_cast<Kept&>(*account), row); // rows of versions before 2026-12-30 lack some members
    if (account->player.empty() || account->openid.empty())
        throw std::runtime_error("an account lacks its number or its player");
    return *accounts_.emplace_back(std::move(account));
}

void AccountBook::Save()
{
    const std::set<std::string> touched = std::exchange(touched_, {});
    std::vector<Account*> changed;
    std::vector<Archive::Entry> rows;
    try {
        for (const std::string& openid : touched) {
            Account* account = ByNumber(openid);
            if (!account || account->kept == *account)
                continue;
            changed.push_back(account);
            rows.push_back({ 0, Archive::Account, openid, Written(ToJson(static_cast<const Kept&>(*account))) });
        }
        if (archive_ && !rows.empty())
            archive_->Write(rows);
    } catch (...) {
        std::ranges::for_each(touched, [this](const std::string& openid) { Undo(openid); });
        throw;
    }
    for (Account* account : changed)
        Accept(*account);
}

/// Notes that an account was saved, and enters its present names into the indexes.
void AccountBook::Accept(Account& account)
{
    if (account.kept)
        Forget(account);
    for (const std::string& name : { account.name, account.mobile, account.email })
        if (!name.empty())
            names_.emplace(name, &account);
    players_[account.player] = &account;
    account.kept = account;
}

/// Restores an account as it was last saved, or removes it if it never was.
void AccountBook::Undo(const std::string& openid)
{
    Account* account = ByNumber(openid);
    if (account && account->kept)
        static_cast<Kept&>(*account) = *account->kept;
    else
        std::erase_if(accounts_, [account](const auto& each) { return each.get() == account; });
}

/// Removes the names under which an account was last saved from the indexes.
void AccountBook::Forget(const Account& account)
{
    for (const std::string& name : { account.kept->name, account.kept->mobile, account.kept->email }) {
        const auto [first, last] = names_.equal_range(name);
        if (const auto own = std::ranges::find(first, last, &account, [](const auto& each) { return each.second; }); own != last)
            names_.erase(own);
    }
    players_.erase(account.kept->player);
}

}
