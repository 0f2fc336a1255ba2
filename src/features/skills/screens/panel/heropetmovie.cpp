#include "features/skills/screens/panel/heropetmovie.h"

#include "assets/packs/assetbundlemanager.h"
#include "assets/update/versions.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "platform/film/videoplayer.h"
#include "platform/http/client.h"
#include "platform/store/folder.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

#include <fmt/format.h>

DESCRIBE(HeroPetMovieController, videoPlayer, BtnPlay, BtnPause, movieSlider, movieTime, volumeSlider, MoviePlay, MoviePause, ChangeVolume)

namespace {

/// The downloads of films, running or finished, by the film's name. Each film is downloaded only once, even if the player looks at others
/// meanwhile.
struct ComingFilms {
    explicit ComingFilms(World&) { }

    std::map<std::string, std::shared_ptr<http::Transfer>> transfers;
};

constexpr int64_t longestFilm = 256 << 20;
constexpr size_t mostAtOnce = 4;

/// Deletes all stored films if they take too much space, since a server could fill the disk with them.
void MakeRoom(const std::filesystem::path& films)
{
    std::error_code none;
    int64_t all = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(films, none))
        all += entry.is_regular_file(none) ? int64_t(entry.file_size(none)) : 0;
    if (all > longestFilm * int64_t(mostAtOnce))
        std::filesystem::remove_all(films, none);
}

}

void HeroPetMovieController::OnCreate()
{
    videoPlayer->prepared.Add(*this, &HeroPetMovieController::ShowButtons);
    videoPlayer->failed.Add(*this, &HeroPetMovieController::OnDamaged);
    volumeSlider->Value(1);
}

// The film's name comes from the server and becomes part of a file's name, so it is checked first.
void HeroPetMovieController::SetData(const Ptr<Base_skill_aoyiopen>& film, bool isShow)
{
    isShow = isShow && !AssetBundleManager::BaseDownloadingURL.empty() && film && IsSafeBundleName(film->video);
    if (isShow && data && film && data->video == film->video)
        return; // The film is shown already. Or it has failed, and is tried again only when the panel is opened the next time.
    Shown(isShow);
    Data(isShow ? film : nullptr);
    if (isShow)
        Load();
}

std::filesystem::path HeroPetMovieController::File() const { return Folder() / (data->video + ".mp4"); }

/// Returns a folder that contains only films, so that a film can't overwrite any other file.
std::filesystem::path HeroPetMovieController::Folder() const { return world.Get<store::Folder>().Path() / "films"; }

/// Opens the film if it is stored on this machine, and starts its download otherwise.
void HeroPetMovieController::Load()
{
    BtnPlay->Shown(false);
    BtnPause->Shown(false);
    ShowTime();
    const std::filesystem::path file = File();
    if (std::filesystem::exists(file))
        return videoPlayer->Open(file);
    const std::string address = AssetBundleManager::BaseDownloadingURL + data->video + ".mp4";
    if (!address.starts_with("http"))
        return videoPlayer->Open(address); // The address is a path: the packs are on this machine, and nothing has to be downloaded.
    auto& transfers = world.Get<ComingFilms>().transfers;
    if (transfers.contains(data->video))
        return;
    const auto onTheirWay = size_t(std::ranges::count_if(transfers, [](const auto& each) { return !each.second->IsDone(); }));
    if (onTheirWay >= mostAtOnce)
        return Fail("too many others are on their way");
    if (onTheirWay == 0)
        MakeRoom(Folder());
    transfers[data->video]
        = world.Get<http::Client>().Send({ .address = address, .file = file.string() + ".part", .most = longestFilm, .seconds = 0 });
}

/// Opens the film as soon as its download is complete.
void HeroPetMovieController::TakeArrived()
{
    auto& transfers = world.Get<ComingFilms>().transfers;
    const auto found = data ? transfers.find(data->video) : transfers.end();
    if (found == transfers.end() || !found->second->IsDone())
        return;
    const http::Reply reply = found->second->Answer();
    transfers.erase(found);
    if (!reply.IsGood())
        return Fail(reply.status == 0 ? reply.error : fmt::format("status {}", reply.status));
    const std::filesystem::path file = File();
    std::error_code error;
    std::filesystem::rename(file.string() + ".part", file, error);
    error ? Fail(error.message()) : videoPlayer->Open(file); // Renaming fails if MakeRoom has deleted the downloaded file.
}

/// Deletes a damaged film, so that it is downloaded again next time.
void HeroPetMovieController::OnDamaged(const std::string& why)
{
    std::error_code error;
    std::filesystem::remove(File(), error);
    Fail(why);
}

/// Hides the film and shows a message. The panel can be used without it.
void HeroPetMovieController::Fail(const std::string& why)
{
    spdlog::warn("the film {}: {}", data->video, why);
    TipPort::ViewSys(M::Language::DebugGet("skills/nofilm", { data->video }));
    Shown(false);
}

void HeroPetMovieController::OnFrame()
{
    TakeArrived();
    ShowTime();
    if (BtnPause->Shown() && !videoPlayer->IsPlaying())
        ShowButtons(); // The film has ended.
}

void HeroPetMovieController::MoviePlay()
{
    videoPlayer->Play();
    ShowButtons();
}

void HeroPetMovieController::MoviePause()
{
    videoPlayer->Pause();
    ShowButtons();
}

void HeroPetMovieController::ChangeVolume() { videoPlayer->Volume(volumeSlider->Value()); }

/// Shows the position in the film as seconds and tenths: "03:07" is 3.7 seconds.
void HeroPetMovieController::ShowTime()
{
    const double time = videoPlayer->time;
    movieSlider->value = videoPlayer->length > 0 ? float(time / videoPlayer->length) : 0;
    movieTime->text = fmt::format("{:02}:{:02}", int32_t(time), int32_t(time * 10) % 10);
}

void HeroPetMovieController::ShowButtons()
{
    BtnPlay->Shown(!videoPlayer->IsPlaying());
    BtnPause->Shown(videoPlayer->IsPlaying());
}
