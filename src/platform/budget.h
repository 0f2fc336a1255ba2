#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <map>
#include <string>
#include <string_view>

/// Limits what each login may cause at the servers, such as messages and joins. All users without a login share one limit. Every server
/// calls Pay before it does any work; whoever has used up their own allowance waits or is refused, so nobody can use up what others need.
class Budget {
public:
    enum Cost : uint8_t {
        Messages, // messages to the room server and the master server
        Bytes, // the lengths of these messages
        Joins, // joining rooms
        Lines, // chat lines and requests that are sent to other players
        Questions, // questions that appear on another player's screen
        Codes, // login codes, which the server shows to its host, who passes them on to the players
        Guesses, // wrong login codes that were entered for an account
    };
    static constexpr size_t Costs = Guesses + 1;
    /// The `who` for all users who haven't logged in.
    static constexpr std::string_view strangers = "";
    /// The `who` for battle servers and the programs that start them. They have proved that they know the host's secret, and send what
    /// their players cause. So they can pay everything; only the number of their connections is limited.
    static constexpr std::string_view host = "\n";

    /// Returns how many connections this user may have to one server. If there are more, the oldest one is closed.
    static size_t MostConnections(std::string_view who) { return who == host ? 1000 : who == strangers ? 200 : 8; }

    /// Takes the amount and returns true, or takes nothing and returns false if less is left. `now` is in seconds on any clock.
    bool Pay(std::string_view who, Cost cost, double now, double amount = 1);
    /// Takes the amount even if less is left. For costs that are known only after the work was done.
    void Charge(std::string_view who, Cost cost, double now, double amount);
    /// Returns after how many seconds this amount can be paid.
    double Wait(std::string_view who, Cost cost, double now, double amount = 1) const;

private:
    struct Purse {
        double left = std::numeric_limits<double>::infinity(), since = 0; // a new purse is full
    };
    static double Left(std::string_view who, Cost cost, const Purse& purse, double now);
    Purse& Open(std::string_view who, Cost cost, double now);
    void Forget(double now);

    std::map<std::string, std::array<Purse, Costs>, std::less<>> purses_; // only users who have paid lately
    double forgotten_ = 0;
};
