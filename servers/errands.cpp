#include "platform/values/members.h"
#include "servers/gameserver.h"
#include "servers/speaking.h"

// Errands: requests that players send later (see Player::Later), most of them by residents who react to somebody. Each player has a
// separate list.

namespace server {

namespace {

/// Returns the uid of the player whose request caused the errand.
int64_t AskingIn(const json::value& errand) { return values::LongIn(errand.as_object(), "for"); }

}

void Player::Later(int64_t seconds, std::string_view request, json::object params)
{
    if (const int32_t language = Speaking::Present(); language >= 0 && !params.contains("lang"))
        params["lang"] = language; // what the request writes is read by the player who is being answered now
    const json::value errand { { "at", Now() + seconds }, { "uid", uid_ }, { "for", game_.asking_ }, { "request", request },
        { "params", std::move(params) } };
    const auto isSame = [&errand](const json::value& each) {
        return each.at("request") == errand.at("request") && each.at("params") == errand.at("params");
    };
    constexpr ptrdiff_t mostForOne = 10; // a limit, as the whole list is saved with each change
    json::array& errands = Game::Errands(*this);
    if (std::ranges::none_of(errands, isSame) && std::ranges::count(errands, game_.asking_, AskingIn) < mostForOne)
        errands.push_back(errand);
}

bool Player::HasPutOff(std::string_view request) const
{
    return std::ranges::any_of(
        notes_.Array(Game::errandsKey), [&](const json::value& errand) { return errand.at("request") == json::value(request); });
}

/// Returns the errands to do next, ten at most. One player may cause more errands than are ever done. So each player who has caused errands
/// gets one done before anybody gets a second, and whoever has waited longest since their last one is first.
json::array Game::DueErrands() const
{
    constexpr size_t inAPass = 10;
    // the number of the last errand that was done because of this player
    const auto last = [this](int64_t who) {
        const auto served = served_.find(who);
        return served == served_.end() ? 0 : served->second;
    };
    struct Due {
        std::pair<int64_t, int64_t> rank;
        int64_t asking;
        const json::value* errand;
        size_t before = 0; // how many errands for the same player come before this one
    };
    std::vector<Due> due;
    for (const auto& [uid, player] : players_)
        for (const json::value& errand : std::as_const(player->notes_).Array(errandsKey))
            if (const int64_t at = errand.at("at").as_int64(); at <= Now()) {
                const int64_t asking = AskingIn(errand);
                due.push_back({ { last(asking), at }, asking, &errand });
            }
    std::ranges::stable_sort(due, {}, &Due::rank);
    std::map<int64_t, size_t> counts;
    for (Due& each : due)
        each.before = counts[each.asking]++;
    std::ranges::stable_sort(due, {}, &Due::before);
    json::array first;
    for (size_t i = 0; i < std::min(inAPass, due.size()); ++i)
        first.push_back(*due[i].errand);
    return first;
}

// Handles errands only for a short time. Somebody with many accounts may have asked all residents for something that takes long, and no
// client is answered meanwhile, so the remaining errands wait for the next pass.
void Game::DoErrands(Messages& messages)
{
    constexpr auto moment = std::chrono::milliseconds(30);
    const auto end = std::chrono::steady_clock::now() + moment;
    const json::array due = DueErrands();
    if (due.empty())
        served_.clear(); // no errands are waiting
    for (const json::value& errand : due) {
        if (isServing && std::chrono::steady_clock::now() > end)
            return;
        served_[AskingIn(errand)] = ++errands_;
        Player& player = *players_.at(errand.at("uid").as_int64());
        const json::object& params = errand.at("params").as_object();
        // A refused request isn't repeated, but one whose changes couldn't be saved is.
        if (Perform(player, errand.at("request").as_string(), params, Sender::Errand, &errand).end == Outcome::Refused)
            Strike(errand);
        std::ranges::move(std::exchange(messages_, {}), std::back_inserter(messages));
    }
}

void Game::Strike(const json::value& errand)
{
    json::array& errands = Errands(*players_.at(errand.at("uid").as_int64()));
    if (const auto found = std::ranges::find(errands, errand); found != errands.end())
        errands.erase(found);
}

/// Takes over the errands of versions before 2026-12-29, which kept those of all players in one list.
void Game::TakeOldErrands()
{
    constexpr std::string_view together = "server.errands";
    const json::value* old = shared_.if_contains(together);
    if (!old || old->as_array().empty())
        return;
    for (json::value& errand : std::exchange(shared_.Array(together), {}))
        if (const auto player = players_.find(errand.at("uid").as_int64()); player != players_.end())
            Errands(*player->second).push_back(std::move(errand));
}

}
