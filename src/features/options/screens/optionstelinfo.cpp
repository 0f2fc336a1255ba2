#include "features/options/screens/optionstelinfo.h"

#include "core/device/zephykutil.h"
#include "data/texts/language.h"
#include "net/request.h"
#include "platform/device/device.h"
#include "platform/ui/richtext.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(OptionsTelInfo, OnClick)

void OptionsTelInfo::SetInfo(const std::string& line)
{
    const auto parts = values::SplitAll(line, '|');
    const Ref<Button> button = object->Find<Button>();
    button->Shown(parts.size() >= 4);
    if (parts.size() < 4)
        return;
    button->text = Escaped(parts[0] + parts[1]);
    value_ = parts[2] == "0" ? parts[1] : parts[2];
    copyOrJump_ = values::ParseInt(parts[3]);
    if (copyOrJump_ != 0) {
        button->font = "menu";
        return;
    }
    button->frame = ""; // the text can only be read, not pressed
    button->pad.left = 0;
    button->touch = Touchable::Off;
}

void OptionsTelInfo::OnClick()
{
    if (copyOrJump_ == 1) {
        ZephykUtil::SetPrimaryClip(value_);
        TipPort::ViewSys(M::Language::DebugGet(8038)); // "Copied."
    } else if (copyOrJump_ == 2) {
        device::OpenAddress(value_);
        Request("Options.clickUrl").Quietly().Send(*this);
    }
}
