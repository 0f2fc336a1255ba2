#include "features/skills/screens/panel/skilltexts.h"

#include "core/awards.h"
#include "core/game/func.h"
#include "data/ports/dataport.h"
#include "features/gems-items/model/itemport.h"
#include "ui/framework/cells/commoncelldata.h"

std::string CostLine(const std::string& things)
{
    std::string money, materials;
    for (const Award& each : ReadAwards(things, "the costs of a skill")) {
        if (each.isCurrency) {
            money += fmt::format("{}{}", money.empty() ? "" : "  ", Func::MoneyItemToIcon(each.Write(), 22, " "));
            continue;
        }
        const int64_t held = DataPort::item->GetUserHasNum(each.Head());
        const CommonCellData face(each.Write());
        materials += fmt::format("{}<sprite name={}> <color={}>{}/{}</color>", materials.empty() ? "" : "  ",
            each.code == "wh" ? "ui/soul" : fmt::format("{}/{}", face.urlPicBundle, face.urlPic),
            held < each.count ? "#FF6400FF" : "#53FF00FF", held, each.count);
    }
    return materials.empty() ? money : money.empty() ? materials : fmt::format("{}\n{}", money, materials);
}
