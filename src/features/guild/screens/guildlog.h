#pragma once

#include "data/guild/records.h"
#include "ui/framework/lists/datalistcontroller.h"

/// A list of the events in the guild, the latest first. It is part of the guild's information, and also a screen of its own.
class GuildLog : public TableViewList<User_guild_log> {
public:
    /// Requests the events from the server.
    void SetData();

private:
    void OnEnable() override { SetData(); } // requests the events each time the list becomes visible
    void UpdateUI();
};

/// An event, with a colour for its kind.
class GuildLogCell : public UIDataController<User_guild_log> {
public:
    void UpdateUI() override;

private:
    void SetName();

    Ref<Label> txtName, txtTime;
};

/// The log as a screen of its own.
class GuildLogView : public UIViewController<> { };
