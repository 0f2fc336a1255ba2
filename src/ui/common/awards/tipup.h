#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;

/// A line of good news, with the portrait of the person whom it is about.
struct GoodTipVO {
    std::string info;
    std::string url; // the name of a picture in the pack "icon/head", or empty
};

/// One line that rises and fades. It shows an award or a piece of news.
class Tip : public Row {
public:
    void setData(const std::string& award);
    void setData(const GoodTipVO& news);
    /// Lets the line appear, rise and fade. Then it is destroyed.
    void moveup(float way);

private:
    Ref<CommonCell> cell;
    Ref<Image> image;
    Ref<Label> txtNum;
};

/// Shows awards and news as rising lines, one after the other. More may come while some are still visible.
class TipManage : public UIViewController<> {
public:
    /// Adds an award text such as "gold:100,i_1001:5", or a GoodTipVO, to the queue. Opens the window if necessary.
    static void SetData(Any data);

private:
    void OnFrame() override;
    void OnDestroy() override;
    void Rise(const Any& data);
    bool IsTownOpen() const;

    Ref<Box> lines;
    float besideMissions = 0; // the lines' distance from the left edge while the main screen shows the list of missions there
    double next_ = 0;
};
