#pragma once

#include "ui/framework/views/uiviewcontroller.h"

#include <filesystem>

struct Base_skill_aoyiopen;
class VideoPlayer;

/// A player for the film that shows an ultimate skill. The film is downloaded when it is first needed, and stored. It stops at its first
/// frame until the user starts it.
class HeroPetMovieController : public UIDataController<Base_skill_aoyiopen> {
public:
    /// Shows a film. Hides this widget if `isShow` is false or there is no film to download.
    void SetData(const Ptr<Base_skill_aoyiopen>& film, bool isShow);

private:
    void OnCreate() override;
    void OnFrame() override;
    std::filesystem::path File() const;
    std::filesystem::path Folder() const;
    void Load();
    void TakeArrived();
    void OnDamaged(const std::string& why);
    void Fail(const std::string& why);
    void MoviePlay();
    void MoviePause();
    void ChangeVolume();
    void ShowTime();
    void ShowButtons();

    Ref<VideoPlayer> videoPlayer;
    Ref<Button> BtnPlay, BtnPause;
    Ref<Bar> movieSlider;
    Ref<Label> movieTime;
    Ref<Slider> volumeSlider;
};
