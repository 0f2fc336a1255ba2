#pragma once

#include "platform/ui/widgets.h"

/// A contact to the developers, in the server's format "label|displayed text|value or 0|kind". A touch copies the value (kind 1) or opens
/// it in the browser (kind 2).
class OptionsTelInfo : public Component {
public:
    /// A value "0" stands for the displayed text. With kind 0, the contact can only be read.
    void SetInfo(const std::string& line);

private:
    void OnClick();

    std::string value_;
    int32_t copyOrJump_ = 0;
};
