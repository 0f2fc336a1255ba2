#pragma once

#include "platform/ui/widgets.h"

/// Shows how many free draws the player has, or when the next one comes.
class FreeBoxBtn : public Component {
private:
    void OnStart() override;
    void FreeBoxHandle();
    void UpdateTime();
    void OnClick();

    Ref<Button> FreeBox;
    Ref<Widget> obj_eff;
    Ref<Label> txt_number;
    double askedAt_ = -10;
};
