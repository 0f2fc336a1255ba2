#pragma once

#include "platform/component.h"

/// Shows a currency in the title bar while the screen around it is open: `<TopCurrency item="1218"/>`. Currencies go by the id
/// of the item that stands for them; MainTop has the keys of those without one.
class TopCurrency : public Component {
public:
    int32_t item = 0;

private:
    void OnEnable() override;
    void OnDisable() override;

    int32_t shown_ = 0;
};
