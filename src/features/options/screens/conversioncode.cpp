#include "features/options/screens/conversioncode.h"

#include "data/texts/language.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"

using M::Language;

DESCRIBE(ConversionCode, txt_code, btn_close, MakeSure, Close)

/// Sends the gift code. A complete code is exactly as long as the input allows.
void ConversionCode::MakeSure()
{
    if (values::Utf16Length(txt_code->text) < size_t(txt_code->longest))
        return TipPort::ViewSys(Language::DebugGet(8039)); // "This code is too short."
    Request("Gift.getPrize", { { "cdkey", txt_code->text } }).Send(*this, [](ConversionCode& self) {
        self.Close();
        TipPort::ViewDialogTop(Language::DebugGet(8040)); // "Your gift is on its way. Check your letters."
    });
}
