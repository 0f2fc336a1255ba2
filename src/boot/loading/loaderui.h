#pragma once

#include "platform/ui/widgets.h"

/// A figure that flies along a loading bar: `<Box><LoadingMoveFairy/><Bar .../><Image id="fairyObj" at="center" .../></Box>`.
class LoadingMoveFairy : public Component {
public:
    /// Moves the figure. `value` is that of the bar, from 0 to 1.
    void updateMove(float value);

private:
    void OnEnable() override;
    void OnFrame() override;

    Ref<Widget> fairyObj;
    Ref<Bar> bar_;
};
