#pragma once

#include "platform/ui/widgets.h"

/// Takes all touches while somebody needs the player to wait. Each of them has a hold of its own: when one lets go, or
/// dies, the others' hold.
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
