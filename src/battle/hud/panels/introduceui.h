#pragma once

#include "core/action.h"
#include "platform/ui/widgets.h"

namespace M::Battle {

class Character;

namespace UI {

/// The banner that introduces a boss, or a hero who enters: name, camp, and whether it is a friend. It goes by real time, since the
/// battle often stands still meanwhile.
class IntroduceUIController : public Component {
public:
    /// Returns false while another banner plays.
    bool StartIntroduce(const Character& owner, float duration, Action<> onCompleted);
    /// Hides the banner at once, without calling `onCompleted`.
    void HideAll();

private:
    void OnFrame() override;

    std::vector<Ref<Widget>> IntroduceUI; // by camp
    Ref<Widget> currentIntroduceUI;
    Action<> onCompleted;
    float timeCounter = 0;
};

/// One banner.
class IntroduceBanner : public Component {
public:
    /// `picture` goes with the name; it may be empty.
    void Show(const std::string& name, const std::string& picture, bool isFriend);

private:
    Ref<Label> Name_S;
    Ref<Image> Name_T, Name_N;
    Ref<Widget> band;
};

}

}
