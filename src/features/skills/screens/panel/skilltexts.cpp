#include "features/skills/screens/panel/skilltexts.h"

#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/gems-items/port.h"
#include "data/things/commoncelldata.h"
#include "game/func.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

std::string CostLines(const std::string& things)
{
    std::vector<std::string> lines;
    for (const Award& each : ReadAwards(things, "the costs of a skill")) {
        if (each.isCurrency) {
            lines.push_back(Func::MoneyItemToIcon(each.Write(), 22, " "));
            continue;
        }
        const int64_t held = DataPort::item->GetUserHasNum(each.Head());
        const CommonCellData face(each.Write());
        lines.push_back(fmt::format("<sprite name={}> <color={}>{}/{}</color>",
            each.code == "wh" ? "ui/soul" : fmt::format("{}/{}", face.urlPicBundle, face.urlPic),
            held < each.count ? "#FF6400FF" : "#53FF00FF", held, each.count));
    }
    return values::Join(lines, "\n");
}
