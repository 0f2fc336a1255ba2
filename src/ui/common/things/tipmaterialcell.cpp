/*
 * Passes taps on a material cell to callbacks that its owner sets, and shows whatever number the
 * owner hands back through SetSelectNumber.
 */
#include "ui/common/things/tipmaterialcell.h"

#include "core/above/teach.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(TipMaterialCell, cCell, txtNum, btnClear, OnClearNumButtonClick)

void TipMaterialCell::UpdateUI()
{
    cCell->onPointerClick = [self = Ref<TipMaterialCell>(*this)](auto) {
        // Without a handler the tap does nothing, and the tutorial does not move on either.
        if (!self->onAddNum)
            return;
        Teach::StepNext(-1); // continues the tutorial, whatever it waits for
        self->onAddNum(self);
    };
    cCell->Data(Data());
}

void TipMaterialCell::SetSelectNumber(int32_t num)
{
    txtNum->Shown(num != 0);
    btnClear->Shown(num != 0);
    if (num != 0)
        txtNum->text = std::to_string(num);
}

void TipMaterialCell::OnClearNumButtonClick()
{
    if (onClearNum)
        onClearNum(*this);
}
