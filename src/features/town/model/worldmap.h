#pragma once

#include "platform/ui/widgets.h"

/// The map of the towns: pages to turn, by buttons or a drag, and the way to the town that is shown.
class ControllerMap : public Component {
public:
    /// To "scene_2" for "2". A portal shows the town's film to whoever comes for the first time.
    static void Travel(const std::string& town, bool showsFilm = false);

private:
    void OnStart() override;
    void btnLeft() { Turn(-1); }
    void btnRight() { Turn(1); }
    void changeScene();
    void closeUI();
    void OnDragEnd(Touch touch);
    void Turn(int32_t by);
    void ShowPage(float from);

    Ref<Widget> page;
    Ref<Image> picture, headImg;
    Ref<Label> titleName, infoText, pageText;
    Ref<Button> leftBtn, rigthBtn, btnGo;
    int32_t curMapIndex = 1, mapMaxPage = 3;
};
