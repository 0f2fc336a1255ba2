#pragma once

#include "servers/arguments.h"
#include "servers/game.h"

#include <map>

namespace server {

/// Everything that features have registered.
struct Registry {
    /// How things with one award code are stored; see `Goods`.
    struct Kind {
        std::function<int64_t(const Player&, int32_t id)> count;
        std::function<void(Player&, int32_t id, int64_t change)> change;
        Goods::Instead instead; // may be null
    };

    /// The function that answers a request, with the description of its arguments.
    struct Described {
        Arguments takes;
        Answer answer;
        /// Runs this answer within another one.
        json::object operator()(Player& player, const json::object& params) const { return answer(player, takes.Read(player, params)); }
    };

    /// A callback for each player, and the names of those that have to run before it.
    struct Step {
        std::function<void(Player&)> run;
        std::vector<std::string> after;
    };

    std::map<std::string, Described, std::less<>> answers;
    std::map<std::string, Step> shares, resets;
    // each with the first file format that doesn't need the repair any more
    std::vector<std::pair<int64_t, std::function<void(Player&)>>> repairs;
    std::vector<std::pair<std::string, std::function<void(Player&, const Deed&)>>> watches;
    std::vector<std::function<void(Player&)>> farewells;
    std::vector<std::function<void(Player&, json::object&)>> greetings;
    std::vector<void (*)(Player&)> inTime;
    std::map<std::string, Kind> goods;
};

/// Returns what features have registered.
Registry& Known();

/// Returns the callbacks with their names in the order in which they run: that of the alphabet, but each behind those that have to run
/// before it. A callback of a feature that isn't there needn't be waited for. Throws if there is no such order.
std::vector<std::pair<std::string, std::function<void(Player&)>>> InOrder(std::map<std::string, Registry::Step> steps);

}
