#include "assets/packs/assetbundlemanager.h"
#include "data/skills/rows.h"
#include "features/skills/screens/panel/heropetmovie.h"
#include "platform/film/movie.h"
#include "platform/store/folder.h"
#include "platform/tests/await.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"

using FilmTest = PortsTest;

/// The film's name comes from tables that a server sends, so it must not be able to replace or delete the player's own files. An invalid
/// film is deleted and downloaded again.
TEST_F(FilmTest, IsNoFileOfThePlayersOwn)
{
    const auto folder = world.Get<store::Folder>().Path();
    const auto letter = folder.parent_path() / (folder.filename().string() + ".txt");
    store::Replace(letter, "mine");
    AssetBundleManager::BaseDownloadingURL = "http://127.0.0.1:1/";
    const auto panel = templates.Make("SkillLvUpPanel", world, client.ui->object);
    const auto film = New<Base_skill_aoyiopen>();
    film->video = fmt::format("../{}{}", letter.filename().string(), '\0');
    panel->FindAll<HeroPetMovieController>(Look::Everywhere).at(0)->SetData(film, true);
    client.PassUntil([&] { return !std::filesystem::exists(letter); }, 60);
    EXPECT_EQ(store::ReadAll(letter), "mine");
    std::filesystem::remove(letter);
}

/// Other servers send films, too, and a hole in any decoder would be open to them.
TEST_F(FilmTest, UsesOnlyTheDecodersThatTheGameNeeds)
{
    const std::string film = store::ReadAll("src/features/skills/films/ultimate1004.mp4");
    const auto file = world.Get<store::Folder>().Path() / "film.mp4";
    for (const auto& [format, error] :
        std::map<std::string, std::string> { { "vp09", "" }, { "jpeg", "opening a decoder: Invalid argument" } }) {
        store::Replace(file, std::string(film).replace(film.find("vp09"), format.size(), format));
        const Movie movie(file);
        Await([&] { return movie.Now() != Movie::State::Opening; });
        EXPECT_EQ(movie.Error(), error) << format;
    }
}
