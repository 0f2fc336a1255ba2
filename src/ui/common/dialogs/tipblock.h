#pragma once

#include "platform/ui/widgets.h"

/// Blocks all touches while something makes the player wait. Each owner holds a block of its own, and touches work again once every owner
/// has called `Hide` or was destroyed.
class Tip_Block : public Box {
public:
    static void Show(Ref<GameObject> parent, Ref<Object> owner = {});
    static void Hide(Ref<Object> owner = {});

private:
    void OnFrame() override;

    struct Owner {
        Ref<Object> object;
        bool isNamed;
    };
    std::vector<Owner> owners_;
};
