#pragma once

#include "core/theworld.h"

struct User_mission;

/// The functions by which screens report events to the guides that explain new features of the game. Unlike the forced tutorial (see
/// Teach), the player can leave a guide at any time.
class WeakTip {
public:
    /// Reports an event that a guide may wait for, such as "TipItemPanel". `sender` is the object that has caused it.
    static void onClickBtnNext(const Ref<GameObject>& sender, const std::string& type) { TheWorld().Get<News>().next(sender, type); }
    /// Returns whether a guide leads the player to this mission. If so, the guide has been started, and the caller does nothing.
    static bool hasVOToMissionStep(const Ptr<User_mission>& mission)
    {
        const auto& leads = TheWorld().Get<News>().leads;
        return leads && leads(mission);
    }
    /// Returns the feature (an id in base_openfunc) that the current guide explains, or -1.
    static int32_t jumpOpenFunc() { return TheWorld().Get<News>().jumpOpenFunc; }
    /// Creates the guides' overlay unless it exists. In town it always exists, in battles only after a call of this function.
    static void Show()
    {
        if (shows)
            shows();
    }
    /// Hides or shows the guide. A guide that has ended meanwhile stays hidden.
    static void setVisible(bool isShow) { TheWorld().Get<News>().visible(isShow); }

    /// Starts the guide to a feature. -1 stands for the one that the server has stored for the player.
    static void setVO(int32_t function) { TheWorld().Get<News>().begins(function); }
    /// Starts the guide with this name, such as "Formation", if there is one.
    static void setVOToStep(const std::string& guide) { TheWorld().Get<News>().runs(guide); }
    /// Returns the feature whose guide starts when a mission is accepted (`openType` 2) or its award is collected (3), or -1.
    static int32_t getWeakIDbuyMid(int32_t mission, int32_t openType)
    {
        const auto& ofMission = TheWorld().Get<News>().ofMission;
        return ofMission ? ofMission(mission, openType) : -1;
    }
    /// Returns the feature whose guide starts when the player rises from one level to the other, or -1.
    static int32_t getWeakID(int32_t oldLevel, int32_t level)
    {
        const auto& ofLevels = TheWorld().Get<News>().ofLevels;
        return ofLevels ? ofLevels(oldLevel, level) : -1;
    }

    static inline std::function<void()> shows; // creates the overlay; set by the overlay's source file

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
