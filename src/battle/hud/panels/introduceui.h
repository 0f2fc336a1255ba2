#pragma once

#include "core/action.h"
#include "platform/ui/widgets.h"

namespace M::Battle {

class Character;

namespace UI {

/// The banner that introduces a boss or hero at its entrance, with name, camp, and whether it is a friend. It uses real time, as the battle
/// is often stopped meanwhile.
class IntroduceUIController : public Component {
public:
    /// Shows the banner. Returns false if another one is still visible.
    bool StartIntroduce(const Character& owner, float duration, Action<> onCompleted);
    /// Hides the banner immediately, without calling `onCompleted`.
    void HideAll();

private:
    void OnFrame() override;

    std::vector<Ref<Widget>> IntroduceUI; // one banner for each camp
    Ref<Widget> currentIntroduceUI;
    Action<> onCompleted;
    float timeCounter = 0;
};

/// The banner of one camp.
class IntroduceBanner : public Component {
public:
    /// `picture` is shown beside the name; it may be empty.
    void Show(const std::string& name, const std::string& picture, bool isFriend);

private:
    Ref<Label> Name_S; // the fighter's name as text
    Ref<Image> Name_T, Name_N; // the mark for friends or bosses, and the name as a picture
    Ref<Widget> band;
};

}

}
