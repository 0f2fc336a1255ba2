#pragma once

#include "data/activities/records.h"
#include "data/base/fwdrows.h"
#include "features/activities/screens/panels.h"
#include "platform/data.h"
#include "platform/ui/widgets.h"

class CommonCell;
class Countdown;
class Guild_IconCell;
class RankMark;

/// A place in a ranking with its player, or without one.
class ActivityRankListCellPlayer : public Row {
public:
    /// `index` is counted from 0. If `entry` is null, the place is empty.
    void SetData(ActivityRankListType type, int32_t index, const json::object* entry);
    void Wait() { obj_non->Shown(false); }

private:
    void UpdateIcon(ActivityRankListType type, const json::object& entry);

    Ref<RankMark> img_icon;
    Ref<Widget> obj_has, obj_non;
    Ref<Guild_IconCell> guildCell;
    Ref<CommonCell> cell;
    Ref<Image> img_fight_flower;
    Ref<Label> txt_name, txt_fight;
};

/// One of the rankings, with the first places and the prize for them.
class ActivityRankListCell : public Column {
public:
    void SetData(ActivityRankListType type, const json::array& entries);
    /// Shows the places without "Nobody yet", because the server hasn't sent the players yet.
    void Wait();
    /// Updates the button with which the player cheers for a ranking.
    void UpdateGood();

    Signal<int32_t> OnClickGoTo, OnClickGood;

private:
    void OnBtnClickGoTo() { OnClickGoTo(int32_t(type_)); }
    void OnBtnClickGood() { OnClickGood(int32_t(type_)); }

    Ref<Image> img;
    Ref<Label> txt_title;
    Ref<Column> trans_player;
    Ref<Button> btn_good;
    std::vector<Ref<ActivityRankListCellPlayer>> players;
    ActivityRankListType type_ {};
};

/// Three rankings of players: by power, by damage to guild bosses, and by flowers.
class ActivityPanelRankList : public ActivityPanel {
private:
    void OnStart() override;
    void OnInit(const json::object& reply);
    void ActivityTime();
    void OnOver();
    void OnBtnClickGoTo(int32_t type);
    void OnBtnClickGood(int32_t type);
    void OnClickOpenAwards();

    std::vector<Ref<ActivityRankListCell>> cells;
    Ref<Countdown> txt_time;
    Ptr<Base_activity> baseData;
};
