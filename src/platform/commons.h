#pragma once

#include <algorithm>
#include <limits>
#include <map>
#include <string>
#include <string_view>
#include <utility>

/// Returns for how many seconds this thread has worked. What others do on the machine meanwhile is nobody's fault.
double ThreadTime();

/// An amount of which more and more is forgotten: what was added a minute ago counts a third.
class Recent {
public:
    double At(double now) const;
    void Add(double now, double more);
    double Last() const { return at_; }

private:
    double amount_ = 0, at_ = 0;
};

/// Something that all players share and that can run short, such as the line of the host's machine. As long as there is enough, everybody
/// takes as much as they like. A quarter is for small amounts of those who have taken little lately, so that they needn't wait for the
/// others. Somebody may have made hundreds of accounts, each of which takes little: so those that were made one after the other count
/// together before each counts alone.
///
/// Amounts are given as the seconds in which as much comes anew. Time is in seconds, too, and may begin anywhere.
class Commons {
public:
    /// So much can be taken ahead. Whoever has taken less than an `ordinary` amount lately never counts among those who take much.
    explicit Commons(double ahead, double ordinary = 0)
        : ahead_(ahead)
        , ordinary_(ordinary)
    {
    }

    void Take(std::string_view who, std::string_view group, double now, double amount);
    /// Returns for how many seconds somebody has to do without who wants about that amount.
    double Wait(std::string_view who, std::string_view group, double now, double amount = 0);
    /// Whether somebody is one of those who have taken the most: the others took half of everything at most.
    bool TakesMuch(std::string_view who, std::string_view group, double now);
    /// Returns when somebody's group took something for the last time, and when they did themselves. Of those who wait, the least is next.
    std::pair<double, double> Last(std::string_view who, std::string_view group) const;

private:
    using Accounts = std::map<std::string, Recent, std::less<>>;
    struct Group {
        Accounts accounts;
        double part = std::numeric_limits<double>::infinity(); // how much each account may have taken
        double last = 0;
    };
    /// A part of what comes anew, for somebody.
    struct Share {
        double Behind(double now) const { return std::max(0., due - now); }

        double part;
        double due = -std::numeric_limits<double>::infinity(); // when everything that was taken will be there again
    };
    bool IsModest(std::string_view who, std::string_view group, double now, double amount);
    void Divide(double now);

    double ahead_, ordinary_;
    Share all_ { 0.75 }, modest_ { 0.25 };
    std::map<std::string, Group, std::less<>> groups_;
    double divided_ = -std::numeric_limits<double>::infinity(); // when
    double undivided_ = 0; // what was taken since then
};
