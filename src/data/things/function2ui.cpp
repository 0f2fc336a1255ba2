#include "game/function2ui.h"

#include "data/base/dbhandle.h"
#include "data/equipment/rows.h"
#include "data/gems-items/rows.h"
#include "data/heroes/rows.h"
#include "data/skills/rows.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

#include <set>

namespace {

/// Returns what a cell shows for a row of the table `Row`, or nothing if there is no such row.
template <class Row>
std::optional<styleCell> CellOf(std::string_view id, std::string_view folder)
{
    const Ptr<Row> row = DBH().GetBaseData<Row>(id);
    if (!row)
        return {};
    styleCell cell { .name = row->name, .info = row->info, .urlPic = fmt::format("Icon/{}/{}", folder, row->urlPic) };
    if constexpr (requires { row->quality; })
        cell.quality = row->quality;
    return cell;
}

/// Finds what a cell shows for a type and an id. Returns nothing if the id isn't a number.
std::optional<styleCell> CellOf(const std::string& type, std::string_view id)
{
    static const std::set<std::string> items { "spar", "honor", "exp", "vip", "action", "jjl", "i", "gold", "power" };
    if (items.contains(type))
        return CellOf<Base_item>(id, "Items");
    if (type == "e" || type == "ue")
        return CellOf<Base_equip>(id, "Equips");
    if (type == "s" || type == "skill")
        return CellOf<Base_skill>(id, "Skills");
    if (type == "p")
        return CellOf<Base_pet>(id, "Pets");
    return {};
}

}

std::map<std::string, std::string> Function2UI::SpliteStr(const std::string& awardString) const
{
    const auto parts = values::Split(awardString, ':');
    const auto fields = parts.size() == 2 ? values::Split(parts[0], '_') : std::vector<std::string>();
    if (fields.empty())
        return {};
    const std::string id = fields.size() > 1 ? fields[1] : std::to_string(SystemType2Id(fields[0]));
    return { { "type", fields[0] }, { "id", id }, { "num", parts[1] } };
}

int32_t Function2UI::SystemType2Id(const std::string& type) const
{
    static const std::map<std::string, int32_t> ids { { "gold", 1 }, { "spar", 2 }, { "honor", 3 }, { "exp", 4 }, { "action", 6 },
        { "power", 7 }, { "vip", 8 }, { "jjl", 9 } };
    const auto found = ids.find(type);
    return found == ids.end() ? 1 : found->second;
}

std::optional<styleCell> Function2UI::getStyleCell(const std::string& awardString) const
{
    auto parts = SpliteStr(awardString);
    return parts.empty() ? std::nullopt : CellOf(parts["type"], parts["id"]);
}

std::optional<styleCell> Function2UI::getStyleCell(const std::string& type, int32_t id) const { return CellOf(type, std::to_string(id)); }

void Function2UI::remove_QualityAndImage(Ref<GameObject> image) const
{
    const auto remove = [](const Transform& parent, std::string_view name) {
        for (size_t i = 0; i < parent.ChildCount(); ++i)
            if (const auto child = parent.Child(i); child->name == name)
                return child->Destroy();
    };
    if (!image)
        return;
    remove(*image->transform, "THIS_ICON_IMAGE_NAME");
    if (const auto parent = image->transform->Parent())
        remove(*parent->transform, image->name + ":THIS_ICON_QUALITY_NAME");
}
