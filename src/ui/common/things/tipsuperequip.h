#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/main/attention.h"

class Sparks;

/// Reveals an artifact. Closed, its picture flies to the button behind which the artifacts are.
class TipSuperEquip : public Box {
public:
    /// One at a time.
    static void Show();

private:
    void OnStart() override;
    void onClickClose();
    void Fly();
    void Arrive();

    Ref<Widget> veil, light, eggFX, words;
    Ref<Image> eggTween;
    Ref<Sparks> burst, trail;
    bool isClosing_ = false;
    Hold attention_;
};
