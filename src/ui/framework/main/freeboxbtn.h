#pragma once

#include "platform/ui/widgets.h"

/// Shows how many free draws the player has, or when the next one comes.
class FreeBoxBtn : public Component {
private:
    void OnStart() override;
    void FreeBoxHandle();
    void UpdateTime();
    void OnClick();

    Ref<Widget> FreeBox, obj_eff;
    Ref<Label> txt_number, txt_time;
    double askedAt_ = -10;
};
