#pragma once

#include "ui/framework/lists/datalistcontroller.h"

/// An entry of the log: a donation to one of the guild's fields of research ("sciences").
struct GuildScienceLogCellVo {
    int32_t sid = 0;
    std::string sname, playerName;
    int32_t time = 0, num = 0;
};

/// A log of the donations to the guild's fields of research. It is part of their screen, and also a screen of its own.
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

/// The log as a screen of its own.
class GuildScienceLogView : public UIViewController<> { };
