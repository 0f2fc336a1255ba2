#pragma once

#include "platform/ui/widgets.h"

/// The data of one box on a progress bar.
struct BoxOfBar {
    enum class State : int32_t { Unfinished, Claimable, Claimed };

    std::string award; // an award text, such as "gold:500,i_1001:2"
    int32_t number = 0; // the number of points that opens the box
    State state = State::Unfinished;
    std::string info; // the text above the contents of a box that can't be claimed; if empty, the usual one
    std::string unit {}; // written behind the number, such as "%"
};

/// A progress bar with award boxes, each of which opens at a number of points, such as the stars of a chapter. A click on a box that can be
/// claimed emits its index; a click on any other shows its contents.
///
///     <SliderBoxsController id="boxes" OnClickCallback="OnClickBox"/>
class SliderBoxsController : public Box {
public:
    /// Takes the texts of servers and tables: awards separated by "|", and numbers and states by ",".
    void SetData(const std::string& awards, const std::string& conditionsNum, const std::string& status, int32_t curNum);
    /// The lists have one entry for each box. If their lengths differ, the shortest one counts.
    void SetData(const std::vector<std::string>& awards, const std::vector<std::string>& conditionsNum,
        const std::vector<std::string>& status, int32_t curNum);
    /// Shows the boxes, and a bar that is filled up to `curNum` points. `whole` is the number of points at its end; 0 means that of the
    /// last box.
    void SetData(std::vector<BoxOfBar> boxes, int32_t curNum, int32_t whole = 0);

    Signal<int32_t> OnClickCallback;
    /// The template of the boxes, whose root is a SliderBoxsCell or a class derived from it.
    std::string templetCell = "SliderBoxsCell";

protected:
    void Placed() override;

private:
    void OnCreate() override;
    void Press(int32_t index);

    std::vector<BoxOfBar> boxes_;
    int32_t whole_ = 0; // the number of points at the end of the bar
    std::vector<Ref<class SliderBoxsCell>> cells_;
    Ref<Bar> bar_;
};

/// A box on the bar. Its template is in ui/BoxBar.xml.
class SliderBoxsCell : public Box {
public:
    virtual void SetContent(const BoxOfBar& box, int32_t curNum);
    /// Called for a click. Returns true if the box can be claimed. Otherwise it shows the contents of the box and returns false.
    virtual bool Press();

protected:
    bool IsClaimable() const { return curNum_ >= box_.number && box_.state == BoxOfBar::State::Claimable; }

    BoxOfBar box_;

private:
    void OnFrame() override;

    Ref<Image> imgIcon, mark;
    Ref<Widget> fxOpens;
    Ref<Label> txtNum;
    int32_t curNum_ = 0;
    bool isRattling_ = false;
};
