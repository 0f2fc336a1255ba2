#pragma once

#include "game/attention.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class CommonCellData;
class Glow;
class Rays;
class ScrollView;
class Sparks;

/// One prize in the window TipAwardNew. It is invisible until its turn, and then appears with light effects; better prizes have more of
/// them.
class TipAwardNewCell : public Box {
public:
    void SetData(Ptr<CommonCellData> data);
    const Ptr<CommonCellData>& Prize() const;
    void SetSize(float size);
    /// Lets the prize appear large and shrink quickly to its size, as if it fell onto the screen.
    void Reveal();
    /// Returns whether the prize gets additional light effects: its quality is high and it isn't money.
    bool IsFine() const;

    float shine = 1; // how bright the rays stay; less where they cover the names of other prizes

private:
    void Land();

    Ref<CommonCell> cell;
    Ref<Rays> rays;
    Ref<Glow> flash;
    Ref<Sparks> ring, sparks;
    Ref<Label> txtName;
};

/// A window that shows what the player has just won, one prize after the other. Prizes that are won meanwhile are added. It is opened with
/// an award text: `MainController::OpenUI("TipAwardNew", { .data = std::string("gold:500,i_1001:2") })`.
class TipAwardNew : public UIViewController<> {
public:
    void Add(const std::string& awards);
    /// Returns the award text with which the window was opened.
    std::string Given() const;

private:
    void OnBeforeShow() override { target->scale = glm::vec2(0); } // the title appears when the window is there
    void OnAfterShow() override { SetData(); }
    void SetData();
    void Arrange();
    void UpdateListPos();
    void Finish();
    void CloseUI();
    float Pause() const;

    Ref<Widget> target, light;
    Ref<ScrollView> scroll;
    Ref<Grid> gridLayoutGroup;
    Ref<Label> txtGoOn;
    Ref<Sparks> paper;
    std::vector<Ref<TipAwardNewCell>> tipAwardNewCells;
    size_t IndexNumber = 0;
    Hold attention_;
};
