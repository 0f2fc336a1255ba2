#pragma once

#include "core/theworld.h"

struct User_mission;

/// The soft guide, which leads through functions that are new: the same for it as Teach is for the forced tutorial.
class WeakTip {
public:
    /// Something that a guide may wait for, such as "TipItemPanel", and the object that tells of it.
    static void onClickBtnNext(const Ref<GameObject>& sender, const std::string& type) { TheWorld().Get<News>().next(sender, type); }
    /// Returns whether the guide leads the player to this mission, in place of the usual way. Then it has begun.
    static bool hasVOToMissionStep(const Ptr<User_mission>& mission)
    {
        const auto& leads = TheWorld().Get<News>().leads;
        return leads && leads(mission);
    }
    /// Returns the function that the guide's present step leads to, or -1.
    static int32_t jumpOpenFunc() { return TheWorld().Get<News>().jumpOpenFunc; }
    /// Makes its overlay unless there is one. The town has it from the beginning, a battle only once this was called.
    static void Show()
    {
        if (shows)
            shows();
    }
    /// Hides the guide. It comes back only if it still has something to say.
    static void setVisible(bool isShow) { TheWorld().Get<News>().visible(isShow); }

    /// Begins the guide through a function, or with -1 the one that the server knows of.
    static void setVO(int32_t function) { TheWorld().Get<News>().begins(function); }
    /// Runs the guide of that name at once, such as "Formation", unless there is none.
    static void setVOToStep(const std::string& guide) { TheWorld().Get<News>().runs(guide); }
    /// Returns the function whose guide begins when a mission is accepted (2) or its award collected (3), or -1.
    static int32_t getWeakIDbuyMid(int32_t mission, int32_t openType)
    {
        const auto& ofMission = TheWorld().Get<News>().ofMission;
        return ofMission ? ofMission(mission, openType) : -1;
    }
    /// Returns the function whose guide begins between two levels of the player, or -1.
    static int32_t getWeakID(int32_t oldLevel, int32_t level)
    {
        const auto& ofLevels = TheWorld().Get<News>().ofLevels;
        return ofLevels ? ofLevels(oldLevel, level) : -1;
    }

    static inline std::function<void()> shows; // set by the overlay

    struct News {
        explicit News(World&) { }

        Signal<Ref<GameObject>, std::string> next;
        Signal<bool> visible;
        Signal<int32_t> begins;
        Signal<std::string> runs;
        std::function<bool(const Ptr<User_mission>& mission)> leads;
        std::function<int32_t(int32_t first, int32_t second)> ofMission, ofLevels;
        int32_t jumpOpenFunc = -1;
    };
};
