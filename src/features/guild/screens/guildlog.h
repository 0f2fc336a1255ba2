#pragma once

#include "data/records/guild.h"
#include "ui/framework/lists/datalistcontroller.h"

/// What has happened in the guild, the newest first. It is part of the guild's information, and a view of its own.
class GuildLog : public TableViewList<User_guild_log> {
public:
    /// Asks the server for the lines.
    void SetData();

private:
    void OnEnable() override { SetData(); } // the home shows it again and again
    void UpdateUI();
};

/// One line, coloured by its kind.
class GuildLogCell : public UIDataController<User_guild_log> {
public:
    void UpdateUI() override;

private:
    void SetName();

    Ref<Label> txtName, txtTime;
};

/// The view "GuildLog".
class GuildLogView : public UIViewController<> { };
