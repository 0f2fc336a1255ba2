#pragma once

#include "ui/framework/lists/datalistcontroller.h"

/// One donation.
struct GuildScienceLogCellVo {
    int32_t sid = 0;
    std::string sname, playerName;
    int32_t time = 0, num = 0;
};

/// Who has given what to the guild's sciences. It is part of their screen, and a view of its own.
class GuildScienceLogListController : public TableViewList<GuildScienceLogCellVo> {
private:
    void OnEnable() override;
    void UpdateData(const json::object& reply);
};

class GuildScienceLogCell : public UIDataController<GuildScienceLogCellVo> {
public:
    void UpdateUI() override;

private:
    Ref<Label> txtInfo;
};

/// The view "GuildScienceLogList".
class GuildScienceLogView : public UIViewController<> { };
