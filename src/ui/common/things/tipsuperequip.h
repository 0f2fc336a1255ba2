#pragma once

#include "game/attention.h"
#include "platform/ui/widgets.h"

class Sparks;

/// A window that shows an artifact which the player has just got. When it closes, the picture flies to the button that opens the equipment
/// screen.
class TipSuperEquip : public Box {
public:
    /// Opens the window, unless it is open already.
    static void Show();

private:
    void OnStart() override;
    void onClickClose();
    void Fly();
    void Arrive();

    Ref<Widget> veil, light, eggFX, words;
    Ref<Image> eggTween; // the picture of the artifact
    Ref<Sparks> burst, trail;
    bool isClosing_ = false;
    Hold attention_;
};
