#pragma once

#include "data/base/record.h"

/// The player's options on the server, with the switches for music and sounds. Setting a switch applies it at once.
struct User_options : Record<User_options> {
    bool isPlayTownsMusic() const { return playTownsMusic_; }
    void isPlayTownsMusic(bool on);
    bool isPlayFightMusic() const { return playFightMusic_; }
    void isPlayFightMusic(bool on);
    bool isPlayUiMusic() const { return playUiMusic_; }
    void isPlayUiMusic(bool on);
    bool isStopAllMusic() const { return stopAllMusic_; }
    void isStopAllMusic(bool stop);

    int32_t uid = 0;
    std::string setting, personaldata;

private:
    bool playTownsMusic_ = false, playFightMusic_ = false, playUiMusic_ = false, stopAllMusic_ = false;
};

/// The prizes of VIP levels that the player has collected and bought.
struct User_vip : Record<User_vip> {
    int64_t id = 0;
    int32_t uid = 0;
    std::vector<std::string> isGet; // one entry for each VIP level, beginning with 1; "0" until its prize is collected
    std::vector<std::string> buy_gift;
    bool dailyGet = false;
};

enum class ActivityRankListType : int32_t { Fight, GuildBoss, Flower };

/// The player's rewards in the ranking activity of new servers.
struct User_newRank : Record<User_newRank> {
    /// Returns 0 if the prize of that ranking can still be collected.
    int32_t GetStatus(int32_t index) const;
    int32_t GetStatus(ActivityRankListType type) const { return GetStatus(static_cast<int32_t>(type)); }

    int32_t id = 0, uid = 0;
    std::string type, status;
    int32_t datetime = 0;
};

/// Whether the player has chosen "Skip the news next time" in the window of activity notices (`isAuto` is 1 then).
struct User_noticeAct : Record<User_noticeAct> {
    int32_t uid = 0, isAuto = 0, datetime = 0;
};

struct User_violation : Record<User_violation> {
    int32_t id = 0, uid = 0, num = 0;
    std::string info;
};

struct User_payMoney {
    std::string uid;
    int32_t firstpay = 0, thispay = 0, allpay = 0, payspar = 0, istake = 0;
};

struct User_extra {
    std::string id;
    int32_t rp = 0;
    std::string chooseFive;
    int32_t sound = 0, scene = 0, scenes = 0, action_buy = 0, active = 0, giftLv = 0, inviteSucNum = 0, cardChangeNum = 0;
    int32_t cardChangeTime = 0, istakeriding = 0;
};
