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
    /// Back again only if it still has something to say.
    static void setVisible(bool isShow) { TheWorld().Get<News>().visible(isShow); }

    struct News {
        explicit News(World&) { }

        Signal<Ref<GameObject>, std::string> next;
        Signal<bool> visible;
        std::function<bool(const Ptr<User_mission>& mission)> leads;
        int32_t jumpOpenFunc = -1;
    };
};
