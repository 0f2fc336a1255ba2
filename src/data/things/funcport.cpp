#include "data/things/funcport.h"

#include "assets/loading/loadmanager.h"
#include "core/display.h"
#include "core/stringextensions.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "platform/ui/widgets.h"

#include <fmt/format.h>

namespace {

const bool registered = DataPort::func.Register();

/// Returns the name of a picture for an Image, or an empty text if its pack isn't loaded.
std::string Find(const std::string& pack, const std::string& name)
{
    const Ptr<Sprite> sprite = LoadManager::GetBundleAsset<Sprite>(pack, name);
    return sprite ? sprite->src : "";
}

/// Returns the folder below "icon" with the pictures of things with this award code.
std::string_view FolderOf(std::string_view code)
{
    static const std::map<std::string_view, std::string_view> folders { { "gold", "money" }, { "spar", "money" }, { "silver", "money" },
        { "action", "money" }, { "heart", "money" }, { "exp", "money" }, { "equip", "equip" }, { "ue", "equip" }, { "e", "equip" },
        { "pf", "head" }, { "pp", "head" }, { "smallPet", "head" }, { "p", "head" }, { "item", "item" }, { "i", "item" },
        { "skill", "skill" } };
    const auto found = folders.find(code);
    return found == folders.end() ? "" : found->second;
}

}

std::string FuncPort::CareerIcon(int32_t career, int32_t quality) const { return Find("icon", fmt::format("{}{}", career, quality)); }
std::string FuncPort::CareerTexIcon(int32_t career, int32_t quality) const
{
    return Find("icon_career_tex", fmt::format("{}{}", career, quality));
}
std::string FuncPort::ItemIcon(const std::string& name) const { return Find("icon/item", name); }
std::string FuncPort::MoneyIcon(const std::string& name) const { return Find("icon/money", name == "cristal" ? "spinel" : name); }
std::string FuncPort::IconHeadMaid(const std::string& name) const { return Find("icon/maid", name); }
std::string FuncPort::SkillIcon(const std::string& name) const { return Find("icon", name); }

std::string FuncPort::AwardIcon(const std::string& award) const
{
    const auto fields = values::Split(std::string_view(award).substr(0, award.find(':')), '_');
    return fields.empty() ? "" : Find(fmt::format("icon/{}", FolderOf(fields[0])), fields.size() > 1 ? fields[1] : fields[0]);
}

void FuncPort::IconGuild(Ref<Image> image, const std::string& name) const
{
    const auto show = [image, name] {
        const std::string src = Find("icon/guild", name);
        if (image && !src.empty())
            image->src = src;
        return !src.empty();
    };
    if (!show())
        LoadManager::LoadAssetBundle("icon/guild", [show] { show(); }, /*runInBackground=*/true);
}

std::string FuncPort::GetPrefsKey(GamePrefs preference, bool uid) const
{
    const std::string name(enumWords<GamePrefs>.at(size_t(preference)));
    return uid && DataPort::user->data ? fmt::format("{}_{}", DataPort::user->data->uid, name) : name;
}

std::string FuncPort::CleanRichText(const std::string& content) const { return StringExtensions::CleanRichText(content); }
void FuncPort::SetAntiAliasingDefault() const { TheWorld().Get<Display>().multisamples = 0; }
