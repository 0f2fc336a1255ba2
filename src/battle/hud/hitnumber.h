#pragma once

#include "battle/hud/worldpointtorectanglecontroller.h"
#include "platform/ui/theme.h"

class Label;

namespace M::Battle::Controller {

/// A number that appears where a blow has landed, rises and fades out.
class HitNumberController : public M::Common::WorldPointToRectangleController {
public:
    /// Starts the animation at a point of the 3D world. Afterwards the object returns to its pool.
    void SetHitInfoPosition3D(float number, const Ref<Widget>& parent, const glm::vec3& worldPos);
    void SetColor(const theme::Fill& color);

    bool isWord = false; // true: shows a fixed word, such as "miss"
    float rise = 64, seconds = 0.8f;

private:
    void Return();
    /// The present distance from the top of the screen.
    float Height() const;
    void PushOthersUp();

    Ref<Label> numberText;
};

}
