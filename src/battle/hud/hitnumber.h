#pragma once

#include "battle/hud/worldpointtorectanglecontroller.h"
#include "platform/ui/theme.h"

class Label;

namespace M::Battle::Controller {

/// A number that shows where a blow has landed, rises and goes.
class HitNumberController : public M::Common::WorldPointToRectangleController {
public:
    void SetHitInfoPosition3D(float number, const Ref<Widget>& parent, const glm::vec3& worldPos);
    void SetColor(const theme::Fill& color);

    bool isWord = false; // such as that of a miss
    float rise = 64, seconds = 0.8f;

private:
    void Return();
    /// Where it is in the picture, from above.
    float Height() const;
    void PushOthersUp();

    Ref<Label> numberText;
};

}
