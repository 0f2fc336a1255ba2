#pragma once

#include "platform/component.h"

/// Shows a currency in the title bar while the screen around it is open: `<TopCurrency item="1218"/>`. `item` is the id of the item that
/// represents the currency. MainTop lists the numbers of currencies without one.
class TopCurrency : public Component {
public:
    int32_t item = 0;

private:
    void OnEnable() override;
    void OnDisable() override;

    int32_t shown_ = 0;
};
