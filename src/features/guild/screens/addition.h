#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;

/// A bonus: one of the player's personal researches.
struct GuildAdditionPropertyVo {
    std::string sprite_name, property_name;
    int32_t lv = 0, sort = 0;
    std::string cost;
};

/// A bonus, either as a cell of the list or as the large picture beside it.
class GuildAdditionProperty : public UIDataController<GuildAdditionPropertyVo> {
public:
    void UpdateUI() override;

private:
    Ref<Image> img_property;
    Ref<Label> txt_property_name, txt_property_lv;
};

/// The page of the personal researches. It shows the current bonus of each, the next one, and its price.
class GuildAdditionController : public Row {
public:
    /// Updates the list and keeps the chosen entry.
    void SetData();

private:
    void SetPlaneShow(const Ptr<GuildAdditionPropertyVo>& vo);
    void ShowEffects(const std::string& info);
    void ShowCost();
    void OnPick(int32_t index);
    void OnClickBtnContribute();

    Ref<List> guildAdditionProperties;
    Ref<GuildAdditionProperty> PlaneAdditionProperty;
    Ref<Label> txt_property_info, txt_next_property_info, txt_nextLv, txt_maxLv, txt_consume1, txt_consume2;
    Ref<Image> img_consume_spr1, img_consume_spr2;
    Ref<Widget> effects;
    Ref<Button> btnContribute;

    std::vector<Ptr<GuildAdditionPropertyVo>> entries_;
    Ptr<GuildAdditionPropertyVo> currGuildAdditionPropertyVo;
};
