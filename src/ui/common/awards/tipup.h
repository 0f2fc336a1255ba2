#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;

/// A piece of good news with the face of whoever it is about.
struct GoodTipVO {
    std::string info;
    std::string url; // a picture of pack "icon/head", or nothing
};

/// One line that rises and fades: what was won, or a piece of news.
class Tip : public Row {
public:
    void setData(const std::string& award);
    void setData(const GoodTipVO& news);
    void moveup(float way);

private:
    Ref<CommonCell> cell;
    Ref<Image> image;
    Ref<Label> txtNum;
};

/// Shows awards one after the other. More may come while some are still rising.
class TipManage : public UIViewController<> {
public:
    /// An award text such as "gold:100,i_1001:5", or a GoodTipVO. Opens the window if need be.
    static void SetData(Any data);

private:
    void OnFrame() override;
    void OnDestroy() override;
    void Rise(const Any& data);
    bool IsTownOpen() const;

    Ref<Box> lines;
    float besideMissions = 0; // how far a line stands from the left edge while the missions of the main screen show
    double next_ = 0;
};
