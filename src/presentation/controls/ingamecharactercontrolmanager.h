#pragma once

#include "core/managers.h"

#include <glm/glm.hpp>

namespace M {

namespace Battle {

class Character;
class Player;

/// Turns what the player does with stick, keys and drags into commands for the hero that the player steers, and for the camera.
///
/// Ways are those on the screen: x to the right, y up. The hero goes that way as seen from the camera.
class InGameCharacterControlManager : public BaseISingleton<InGameCharacterControlManager> {
public:
    // The stick

    void OnMoveStart();
    void OnMove(glm::vec2 way);
    /// The hero fights by itself two seconds later, if its player wants that.
    void OnMoveEnd();
    bool IsMoveEnd() const { return moveEnd_; }

    /// Lets go of everything that the hero's controls hold.
    void ReleaseInput();

    // The camera

    /// A drag by so many points of the screen.
    void RotateCamera(glm::vec2 moved);
    /// Keeps the hero's target in the picture.
    void LockTargetMode(bool value);

    float cameraRotateSpeed = 1.5f;
    float cameraRotateSpeedMax = 0; // the least speed of a drag that counts

private:
    void OnFrame() override;
    void OnAfterFrame() override;
    void Follow(const Ref<Player>& hero);
    void ResetCamera();
    /// False without a hero or a camera, and while a cinematic has the player's eye.
    bool MayControl() const;
    void GoOn();

    Ref<Player> controller_;
    bool moveEnd_ = true;
    bool wasResetDown_ = false;
};

}

}
