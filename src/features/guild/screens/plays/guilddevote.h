#pragma once

#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A donation that members can choose: its price, and the award for it.
struct GuildDevoteCellVo {
    std::string award, cost;
};

class GuildDevoteCell : public Column {
public:
    void SetData(const GuildDevoteCellVo& vo);
    /// Makes the donation with this index.
    void OnClickBtn(int32_t index);

    Ref<Button> btn;
    int32_t kind = 0; // the index of its price and award in the table
    std::string picture;

private:
    void Choose() { OnClickBtn(kind); }

    Ref<Column> content;
    Ref<Image> imgGift, icon_spr;
    Ref<Label> txt_consume_number;
    ClickGuard guard_;
};

/// The screen where members donate money to the guild. Each has a limited number of donations.
class GuildDevoteController : public UIViewController<> {
private:
    void OnCreate() override;
    void OnBeforeShow() override { Init(); }
    void OnAfterShow() override;
    void Init();

    Ref<Label> txt_devote_number;
    std::vector<Ref<GuildDevoteCell>> guildDevoteCells;
};
