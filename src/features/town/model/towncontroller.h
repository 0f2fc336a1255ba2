#pragma once

#include "platform/ui/widget.h"

namespace M::Battle::Cameras {
class OrbitRig;
}

namespace Town {

class Spot;

/// Turns what the player does in town into steps of the player's figure: by stick, by keys, and by a touch of the ground, of somebody
/// of the town, or of another player. It stands on the town's camera.
class Town_Controller : public Component {
public:
    static Ref<Town_Controller> I();
    /// Shows or hides the stick, while there is one.
    static void SetJoystickActive(bool active);
    /// `way` is a direction on the screen: x to the right, y up. Zero stops the figure.
    void OnMove(glm::vec2 way);
    /// Turns the camera round the figure in this frame; y doesn't count. The keys Q and E do that, too, and R brings it back.
    void RotateCamera(float x, float y);
    void ResetCamera();

    /// The main screen's stick enters it.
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
    bool isCovered_ = false; // by a window, which takes the touches
    double touchDownTime_ = 0, moveEndTime_ = -1e6;
    bool isSteered_ = false;
    float yaw_ = 0; // of the camera, at first
    Ref<Spot> touched_, spot_; // below the finger, and where the figure goes or stands
    bool isOnSomebody_ = false; // the finger has come down on one of the townsfolk
};

}
