#include "ui/common/things/materialexpend.h"

#include "data/base/dataport.h"
#include "data/gems-items/port.h"
#include "game/func.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(MaterialExpend, cCell, txtNum)

void MaterialExpend::UpdateUI()
{
    const auto shown = New<CommonCellData>(data);
    needNum = shown->num;
    shown->hideNum = true;
    cCell->Data(shown);
    cCell->onPointerClick = nullptr;
    if (shown->fragmentRole) // cards of a hero have no count of their own in `data`
        cCell->onPointerClick = [](const Ref<CommonCell>& cell) {
            const std::string cards = fmt::format("pf_{}", cell->Data()->baseId);
            TipPort::ShowTipAll(fmt::format("{}:{}", cards, DataPort::item->GetUserHasNum(cards)));
        };
    UpdateUITextNum();
}

void MaterialExpend::UpdateUITextNum()
{
    const int64_t owned = DataPort::item->GetUserHasNum(data);
    isNumEnough = owned >= needNum;
    const std::string held = Func::NumAddUintComm(double(owned));
    txtNum->text
        = fmt::format("{}/{}", isNumEnough ? held : fmt::format("<color=red>{}</color>", held), Func::NumAddUintComm(double(needNum)));
}
