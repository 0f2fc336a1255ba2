#pragma once

#include "platform/ui/widgets.h"

/// One way to reach the makers, as the server writes it: "label|what is shown|value or 0|kind". A touch copies it
/// (kind 1) or opens it in the browser (kind 2).
class OptionsTelInfo : public Component {
public:
    void SetInfo(const std::string& line);

private:
    void OnClick();

    std::string value_;
    int32_t copyOrJump_ = 0;
};
