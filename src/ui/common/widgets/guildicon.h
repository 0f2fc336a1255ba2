#pragma once

#include "platform/ui/widgets.h"

struct User_guild;

/// The emblem of a guild: a picture and a border on a coloured field. It is scaled to the size of its element.
///
///     <GuildIcon id="emblem" w="72" h="72"/>
///     emblem->setData(guild->iconid, guild->border, guild->bg);
class Guild_IconCell : public Box {
public:
    /// Shows the parts with these ids of base_guild_icon. If one of them is 0, nothing is drawn.
    void setData(int32_t iconid, int32_t border, int32_t bg);
    /// Replaces only the picture.
    void setData(int32_t iconid);

    /// Reads a colour of eight hexadecimal digits: red, green, blue, alpha.
    static theme::Color HexToColor(std::string_view hex);
    static std::string ColorToHex(const theme::Color& color);

protected:
    void Placed() override;

private:
    void Draw();

    Ref<Image> cellParent, imgQuality, img_BottomBorder; // for the picture, the border and the field
    std::string icon, border, bg;
};
