#pragma once

#include "data/base/record.h"
#include "data/base/row.h"

/// One kind of flower that a player can send to a friend. The first one is always free, whatever its price is.
struct Base_flower {
    int32_t id = 0;
    std::string name;
    int32_t openVip = 0, price = 0;
    std::string give, gain;
};

/// The award for the places from `min` to `max` in the flower ranking.
struct Base_flower_ranking {
    int32_t id = 0, min = 0, max = 0;
    std::string award;
};

/// A title that players can earn, with the attributes that it adds. Only special titles can be worn.
struct Base_title {
    int32_t id = 0, sort = 0;
    std::string name;
    int32_t type = 0, timeType = 0, genre = 0;
    std::string info, property;
    int32_t condition = 0, num = 0, prevId = 0, nextId = 0;
    std::string urlPic;
    int32_t orderfunc = 0;
    std::string eff;
};

/// How the titles of one group (`genre`) are sorted on their screen: `orderfunc` is 1 if the lowest one comes first, and -1 if the highest
/// does.
struct Base_title_order {
    int32_t id = 0, genre = 0, orderfunc = 0;
};

/// A face with its picture and animation. The game doesn't use this table.
struct Base_face {
    int32_t id = 0, type = 0, sex = 0;
    std::string info, anim, iconurl, urlSwf;
};

/// One ready-made text that the chat's tip list shows.
struct Base_chatTip {
    int32_t id = 0;
    std::string content;
};

/// A notice for all players. It is shown every `breakTime` seconds between the times `time_s` and `time_e` of each day, from `date_s` to
/// `date_e`.
struct Base_note : Record<Base_note> {
    int32_t id = 0;
    std::string title, content;
    int32_t breakTime = 0, time_s = 0, time_e = 0;
    std::string date_s, date_e;
    bool isSwitch = false;
};

/// The template of a system mail.
struct Base_mail : Record<Base_mail> {
    int32_t id = 0;
    std::string title, content, prizes;
    int32_t time = 0, startlv = 0, endlv = 0, regtime_s = 0, regtime_e = 0, starttime = 0, endtime = 0;
    std::string url;
};

/// The notice shown at login.
struct Base_notice : Record<Base_notice> {
    int32_t id = 0, starttime = 0, endtime = 0;
    std::string gmtitle, title, content;
    int32_t time = 0;
};

/// A picture that advertises a running activity. `func` is the keyword of the screen that its button opens.
struct Base_noticeAct : Record<Base_noticeAct> {
    int32_t id = 0;
    std::string pic;
    int32_t openlv = 0;
    std::string func;
};
