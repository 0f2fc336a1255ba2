#pragma once

#include "platform/ui/widget.h"

namespace M::Battle::Cameras {
class OrbitRig;
}

namespace Town {

class Spot;

/// Controls the player's character in town by joystick, by keys, and by touches: of the ground, of an NPC or of another player. The
/// component belongs to the town's camera.
class Town_Controller : public Component {
public:
    static Ref<Town_Controller> I();
    /// Shows or hides the joystick, if it exists.
    static void SetJoystickActive(bool active);
    /// Moves the character. `way` is a direction on the screen: x to the right, y up. A zero vector stops the character.
    void OnMove(glm::vec2 way);
    /// Turns the camera round the character by `x`; `y` is ignored. The keys Q and E call this, too, and R calls ResetCamera.
    void RotateCamera(float x, float y);
    void ResetCamera();

    /// The main screen's joystick, which sets this variable itself.
    static inline Ref<GameObject> joystick;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void PickObject(Touch touch);
    void Drag(Touch touch);
    Ref<Spot> SpotAt(glm::vec2 sheet) const;
    void GoTo(const Ref<Spot>& spot);
    void LeaveSpot();

    Ref<M::Battle::Cameras::OrbitRig> rig_;
    glm::vec2 keys_ { 0 };
    bool isCovered_ = false; // A window covers the town and receives all touches.
    double touchDownTime_ = 0, moveEndTime_ = -1e6;
    bool isSteered_ = false;
    float yaw_ = 0; // the camera's initial angle
    Ref<Spot> touched_, spot_; // the object below the finger, and the one to which the character goes or at which it stands
    bool isOnSomebody_ = false; // The finger came down on an NPC.
};

}
