#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <map>
#include <string>
#include <string_view>

/// What each login, and all strangers together, may cause at the servers. Every door asks before it does any work, and whoever has used up
/// their share waits or is refused. So nobody's share can be used up by others.
class Budget {
public:
    enum Cost : uint8_t {
        Messages, // to the rooms and the master server
        Bytes, // the same, by their length
        Joins, // of rooms
        Lines, // texts and requests that are sent to other players
        Questions, // that show on another one's screen
        Codes, // that the host passes on
        Guesses, // wrong ones of an account's codes
    };
    static constexpr size_t Costs = Guesses + 1;
    /// All who haven't logged in.
    static constexpr std::string_view strangers = "";
    /// Battle servers and those who start them have shown the host's secret. They send what their players cause, so nothing limits them.
    static constexpr std::string_view host = "\n";

    /// How many connections somebody may have at one door. The oldest one makes room for another.
    static size_t MostConnections(std::string_view who) { return who == host ? 1000 : who == strangers ? 200 : 8; }

    /// Takes the amount, or nothing if less is left. Time is in seconds and may begin anywhere.
    bool Pay(std::string_view who, Cost cost, double now, double amount = 1);
    /// Takes the amount also if less is left, for what is known only when it is done.
    void Charge(std::string_view who, Cost cost, double now, double amount);
    /// Returns in how many seconds so much can be paid.
    double Wait(std::string_view who, Cost cost, double now, double amount = 1) const;

private:
    struct Purse {
        double left = std::numeric_limits<double>::infinity(), since = 0; // a new one is full
    };
    static double Left(std::string_view who, Cost cost, const Purse& purse, double now);
    Purse& Open(std::string_view who, Cost cost, double now);
    void Forget(double now);

    std::map<std::string, std::array<Purse, Costs>, std::less<>> purses_; // only of those who have paid lately
    double forgotten_ = 0;
};
