#include "data/unlocks/rows.h"

#include "data/base/dbhandle.h"
#include "data/base/table.h"
#include "data/missions/rows.h"
#include "data/texts/language.h"

TABLE("base_openfunc", Base_openFunc, id, typeID, name, name2, openType, mid, lv, vipLv, tip, tipNext, weakTip, beforState, enterType,
    tipico, lockico, tweenTo, viewName, ico, info)

int32_t Base_openFunc::Unswitched(int32_t value) const { return Base_openFuncServer::isOpenServer(typeID) == -1 ? value : 0; }

std::string Base_openFunc::OpenInfoTipMain() const
{
    if (openType && mid)
        return DBH().GetBaseData<Base_mission>(mid) ? M::Language::DebugGet(19029, { int64_t(lv) }) : std::string(); // "Finish the main…"
    return lv < 1 ? std::string() : M::Language::DebugGet(400, { int64_t(lv) }); // "Opens at level {0}."
}
