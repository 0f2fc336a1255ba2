#pragma once

#include "core/theworld.h"

/// The soft guide, which leads through functions that are new: the same for it as Teach is for the forced tutorial.
class WeakTip {
public:
    /// Something that a guide may wait for, such as "TipItemPanel", and the object that tells of it.
    static void onClickBtnNext(const Ref<GameObject>& sender, const std::string& type) { TheWorld().Get<News>().next(sender, type); }
    /// Back again only if it still has something to say.
    static void setVisible(bool isShow) { TheWorld().Get<News>().visible(isShow); }

    struct News {
        explicit News(World&) { }

        Signal<Ref<GameObject>, std::string> next;
        Signal<bool> visible;
    };
};
