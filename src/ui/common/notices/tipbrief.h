#pragma once

#include "platform/ui/widgets.h"

struct TipBriefVO {
    std::string title, content;
    glm::vec2 position { 0 }; // the point above which the tip stands, in the coordinates of the sheet
};

/// A short explanation of what the finger is on, visible as long as the finger stays there.
class TipBrief : public Column {
public:
    /// Opens the tip. If it is open already, it keeps its texts.
    static void Show(Ref<GameObject> parent, Ptr<TipBriefVO> vo);
    /// Hides the tip, or cancels it if it is still being loaded.
    static void Hide();

private:
    void UpdateUI(const TipBriefVO& vo);

    Ref<Label> txtTitle, txtContent;
};
