#include "ui/common/widgets/guildicon.h"

#include "data/base/dataport.h"
#include "data/guild/port.h"
#include "data/things/funcport.h"

#include <fmt/format.h>

DESCRIBE(Guild_IconCell, cellParent, imgQuality, img_BottomBorder)

namespace {

/// The colours of an emblem's field, by their names in the table.
const std::map<std::string_view, std::string_view> colors { { "color1", "FFFFFF93" }, { "color2", "FF600093" }, { "color3", "FBFF0093" },
    { "color4", "62FF0093" }, { "color5", "00FFD393" }, { "color6", "F856FF93" } };

std::string PictureOf(int32_t id)
{
    const auto row = DataPort::guild->BaseGuildIconArray.First([id](const Base_guildIcon& each) { return each.id == id; });
    return row ? row->urlPic : "";
}

}

void Guild_IconCell::setData(int32_t iconid, int32_t borderId, int32_t bgId)
{
    const bool isWhole = iconid != 0 && borderId != 0 && bgId != 0;
    for (const auto& layer : { cellParent, imgQuality, img_BottomBorder })
        layer->Shown(isWhole);
    if (!isWhole)
        return;
    icon = PictureOf(iconid);
    border = PictureOf(borderId);
    bg = PictureOf(bgId);
    Draw();
}

void Guild_IconCell::setData(int32_t iconid)
{
    icon = PictureOf(iconid);
    Draw();
}

/// Places the picture in the middle of the shield.
void Guild_IconCell::Placed()
{
    const float side = Place().w * 0.25f, top = Place().h * 0.22f, bottom = Place().h * 0.3f;
    cellParent->pad = { side, top, side, bottom };
}

void Guild_IconCell::Draw()
{
    if (const auto color = colors.find(bg); color != colors.end())
        img_BottomBorder->tint = HexToColor(color->second);
    DataPort::func->IconGuild(cellParent, icon);
    DataPort::func->IconGuild(imgQuality, border);
}

theme::Color Guild_IconCell::HexToColor(std::string_view hex)
{
    const auto channel = [hex](size_t i) { return float(std::stoi(std::string(hex.substr(2 * i, 2)), nullptr, 16)) / 255; };
    return { channel(0), channel(1), channel(2), channel(3) };
}

std::string Guild_IconCell::ColorToHex(const theme::Color& color)
{
    const auto whole = [](float channel) { return int32_t(std::lround(channel * 255)); };
    return fmt::format("{:02X}{:02X}{:02X}{:02X}", whole(color.r), whole(color.g), whole(color.b), whole(color.a));
}
