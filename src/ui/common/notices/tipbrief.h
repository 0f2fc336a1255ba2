#pragma once

#include "platform/ui/widgets.h"

struct TipBriefVO {
    std::string title, content;
    glm::vec2 position { 0 }; // on the sheet: it stands above this point
};

/// A few words about what the finger is on, for as long as it stays there.
class TipBrief : public Column {
public:
    /// One that shows already keeps its texts.
    static void Show(Ref<GameObject> parent, Ptr<TipBriefVO> vo);
    /// Hides the tip, or cancels it if it is still being loaded.
    static void Hide();

private:
    void UpdateUI(const TipBriefVO& vo);

    Ref<Label> txtTitle, txtContent;
};
