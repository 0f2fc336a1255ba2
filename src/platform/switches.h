#pragma once

#include <deque>
#include <map>
#include <string>

/// Keys and buttons that somebody looks at now and then. Each changes once between two looks at the most, and what comes sooner waits: so
/// whoever looks regularly sees each press, however short it was.
class Switches {
public:
    void Set(std::string_view name, bool isOn);
    /// Unknown ones are off.
    bool IsOn(std::string_view name) const;
    bool AnyOn() const { return !switches_.empty(); }
    /// Somebody has looked: what waited may come.
    void Looked();
    /// All are off at once, and nothing waits.
    void Clear();

private:
    struct Switch {
        bool isOn = false, isNew = false;
        std::deque<bool> waiting;
    };
    std::map<std::string, Switch, std::less<>> switches_; // that are on, or will change
};
