#pragma once

#include "data/base/record.h"

struct Base_title;

struct User_title : Record<User_title> {
    Ptr<Base_title> baseTitle() const;

    int32_t uid = 0, timeType = 0, progress = 0, id = 0, tid = 0;
    int32_t status = 0; // 1: owned
    int32_t endTime = 0; // of an owned title that runs out
    int32_t isGet = 0; // 0: the player hasn't been told yet
};

/// The player's titles, one of each.
struct User_title_Manager {
    /// One row or an array.
    void SetData(const json::value& rows);
    void setOneData(const json::object& row);
    const std::vector<Ptr<User_title>>& ListUserTitleData() const { return listUserTitleData; }
    /// The one that the player wears, or null.
    Ptr<User_title> UserSpecialTitle() const;
    void TimeUpdate() { }
    void Destroy() { listUserTitleData.clear(); }

    std::vector<Ptr<User_title>> listUserTitleData;
};

struct User_Title_Data : Record<User_Title_Data> {
    Ptr<Base_title> BaseTitle() const;

    int32_t uid = 0, timeType = 0, progress = 0, id = 0, tid = 0, status = 0, equip = 0;
};
