#pragma once

#include "platform/sample/fight.h"

#include "platform/ui/widgets.h"

/// Shows life bars and damage numbers over the fighters, and the winner.
class FightPanel : public Component {
public:
    static constexpr int Order = 1000; // runs after the camera has moved

private:
    struct Life {
        Ref<Fighter> fighter;
        Ref<Bar> bar;
        int32_t whole;
    };
    void OnStart() override;
    void OnAfterFrame() override;
    void OnHurt(const Ref<Fighter>& fighter, int32_t damage);
    Routine Rise(Ref<Label> number);
    glm::vec2 Above(const Fighter& fighter) const;

    Ref<Label> txtWinner;
    Ref<Box> numbers;
    Ref<Arena> arena_;
    Ref<stage::Set> set_;
    std::vector<Life> lives_;
};
