#pragma once

#include "data/base/record.h"

struct Base_title;

struct User_title : Record<User_title> {
    Ptr<Base_title> baseTitle() const;
    bool IsOwned() const { return status == 1; }

    int32_t uid = 0, timeType = 0, progress = 0, id = 0, tid = 0;
    int32_t status = 0; // 1 if the player owns the title
    int32_t endTime = 0; // when an owned title expires, if it does
    int32_t isGet = 0; // 0 if the player wasn't told about the new title yet
};

/// The player's titles. Each title occurs once.
struct User_title_Manager {
    /// Loads one row or an array of rows.
    void SetData(const json::value& rows);
    /// Adds a title, or replaces it if it is known. New ones are announced to the player.
    void setOneData(const json::object& row);
    const std::vector<Ptr<User_title>>& ListUserTitleData() const { return listUserTitleData; }
    /// Returns the title that the player wears, or null.
    Ptr<User_title> UserSpecialTitle() const;
    void TimeUpdate() { }
    void Destroy() { listUserTitleData.clear(); }

    std::vector<Ptr<User_title>> listUserTitleData;
};

struct User_Title_Data : Record<User_Title_Data> {
    Ptr<Base_title> BaseTitle() const;

    int32_t uid = 0, timeType = 0, progress = 0, id = 0, tid = 0, status = 0, equip = 0;
};
