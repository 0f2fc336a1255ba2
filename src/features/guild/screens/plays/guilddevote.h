#pragma once

#include "platform/ui/widgets.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

/// One way to devote to the guild: what it costs, and what the member gets for it.
struct GuildDevoteCellVo {
    std::string award, cost;
};

class GuildDevoteCell : public Column {
public:
    void SetData(const GuildDevoteCellVo& vo);
    void OnClickBtn(int32_t index);

    int32_t kind = 0; // the place of its cost and awards in the table
    std::string picture;

private:
    void Choose() { OnClickBtn(kind); }

    Ref<Column> content;
    Ref<Image> imgGift, icon_spr;
    Ref<Label> txt_consume_number;
    ClickGuard guard_;
};

/// Members devote money to the guild, a few times in all.
class GuildDevoteController : public UIViewController<> {
private:
    void OnCreate() override;
    void OnBeforeShow() override { Init(); }
    void OnAfterShow() override;
    void Init();

    Ref<Label> txt_devote_number;
    std::vector<Ref<GuildDevoteCell>> guildDevoteCells;
};
