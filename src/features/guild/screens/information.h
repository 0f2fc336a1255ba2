#pragma once

#include "data/guild/rows.h"
#include "ui/framework/views/uiviewcontroller.h"

class GuildLog;
class Guild_IconCell;
class SliderBoxsController;

/// The guild's information, with the daily sign-in and its boxes. It is the first tab of the guild's home, and also a screen of its own.
class GuildInformation : public Box {
public:
    void UpdateUI();

private:
    void OnStart() override;
    void OnEnable() override { isChanged_ = true; }
    void OnFrame() override;
    void OnDestroy() override;
    void OnChanged() { isChanged_ = true; }
    void ShowLevel();
    void ShowNote();
    void ShowSign();
    void ShowSignChoice();
    void ChangeIcon(int32_t id);
    void UpdateRedMessage();

    void OnClickCallback(int32_t index);
    void OnClickSignShow();
    void OnClickSignHide();
    void OnClickGuildSign(int32_t index);
    void OnClickGuildChangeNote();
    void OnClickChange();
    void OnClickGuildSaveNote();
    void OnClickGuildChangeHead();
    void OnClickGuildLog();
    void OnClickGuildChat();

    Ref<Label> txtBossName, txtGuildName, txtGuildLv, txtGuildPeople, txtGuildID, txtTodayExpInfo, txtTodaySignNum, txtGuildScience,
        TxtNextPeople;
    Ref<Bar> uiSliderController;
    Ref<Input> txtContent; // the notice
    Ref<Button> btnChangeNote, btnSaveNote, btnSign;
    Ref<SliderBoxsController> sliderBoxsController;
    Ref<Widget> GuildIconCont, objChangeTitle;
    Ref<Guild_IconCell> img_icon;
    Ref<GuildLog> guildLog;

    // The dialog to choose between the common and the more expensive sign-in.
    Ref<Widget> obj_sign;
    Ref<Label> txt_common_sign, txt_common_expend_number, txt_sumptuous_sign, txt_sumptuous_expend_number;
    Ref<Image> imgCommonMoney, imgSumptuousMoney;
    std::vector<Ref<Button>> btn_signs;

    Ptr<Base_guild> baseGuild;
    Ptr<Base_guild_sign> baseGuildSign;
    bool isChanged_ = false; // whether the guild or a member has changed since the last update
    bool isBlockChangeEvent = true; // true while the panel itself writes the notice into the input field
};

/// The information as a screen of its own.
class GuildInformationView : public UIViewController<> { };
