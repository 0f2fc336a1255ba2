#pragma once

#include <deque>
#include <map>
#include <string>

/// The states of keys and buttons, for code that polls them. Between two polls each state changes once at the most; further changes are
/// queued. So no press is missed, however short it was.
class Switches {
public:
    void Set(std::string_view name, bool isOn);
    /// Returns false for an unknown name.
    bool IsOn(std::string_view name) const;
    bool AnyOn() const { return !switches_.empty(); }
    /// Must be called after each poll. It applies the next queued change of each key.
    void Looked();
    /// Releases all keys at once and drops the queued changes.
    void Clear();

private:
    struct Switch {
        bool isOn = false, isNew = false;
        std::deque<bool> waiting;
    };
    std::map<std::string, Switch, std::less<>> switches_; // only keys that are on or have queued changes
};
