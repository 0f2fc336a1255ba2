#pragma once

#include <string>

namespace M::Battle {

/// What decides for a fighter that fights by itself: the component that runs its behaviour trees. A fighter without one stands still.
class FighterMind {
public:
    virtual ~FighterMind() = default;
    /// Gives it a tree; a hero keeps several, and none of them runs yet.
    virtual void Init(const std::string& tree) = 0;
    virtual void InitPlayer(const std::string& tree) = 0;
    /// Another of its trees decides from now on.
    virtual void ChangeAI(const std::string& tree) = 0;
    virtual void ResetAI() = 0;
    virtual void StopAI() = 0;
    virtual void DespawnAI() = 0;
    /// Whether it walks by itself.
    virtual void Drive(bool isOn) = 0;
};

}
