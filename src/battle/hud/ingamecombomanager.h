#pragma once

#include "core/managers.h"
#include "platform/ui/widgets.h"

namespace M::Battle {

class BattleStageObject;

/// Shows the number of hits in the running combo.
class InGameComboManager : public BaseISingleton<InGameComboManager> {
public:
    /// Sets the number of hits in a fighter's combo.
    void SetCombo(const Ref<BattleStageObject>& fighter, int32_t combo);
    /// Ends a fighter's combo. Does nothing if the shown number belongs to another fighter.
    void ResetCombo(const Ref<BattleStageObject>& fighter);

    /// Sets the distance from the right edge of the screen, for modes that show something else there.
    void PlaceAt(float fromRight) { display->x = fromRight; }

    int32_t comboTimes = 0;
    int32_t maxCombo = 0; // the longest combo of the battle

private:
    void OnStart() override;
    void OnFrame() override;

    Ref<Widget> display;
    Ref<Label> text;
    Ref<BattleStageObject> owner_;
    double messageTime_ = -1; // time of the last message; in a room, the fighter's own counter is updated a little later
};

}
