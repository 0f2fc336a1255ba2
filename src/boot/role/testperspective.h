#pragma once

#include "platform/component.h"

class Input;
class Perspective;
class Toggle;
class Widget;
struct Touch;

/// A panel for developers with which they set how the picture of the start screen moves. `play --tune-cover` shows it.
class TestPerspective : public Component {
public:
    /// Applies the values in the text fields. Throws for an invalid one, and changes nothing.
    void UpdateD();
    /// Chooses whether the device's sensor or the area in this panel moves the picture.
    void UpdateMouse();
    /// Moves the picture with a finger, as if the device was tilted.
    void Move(const Touch& touch);

private:
    void OnStart() override;
    void OnFrame() override;

    Ref<Perspective> pers;
    Ref<Input> txtDis, txtTShort, txtTLong, txtPosX_, txtPosX, txtPosY_, txtPosY, txtXMin, txtXMax, txtYMin, txtYMax;
    Ref<Input> txtXRMin, txtXRMax, txtYRMin, txtYRMax; // in degrees
    Ref<Toggle> togMouse;
    Ref<Widget> gobjMouse;
};
