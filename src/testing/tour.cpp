#include "testing/tour.h"

#include "core/scenes.h"
#include "testing/picture.h"
#include "platform/store/folder.h"
#include "platform/text/library.h"
#include "testing/tourwords.h"
#include "ui/framework/views/uiviewmanager.h"

#include <random>

namespace tour {

namespace {

/// Words between blanks; one with blanks stands in quotation marks. "#" begins a remark.
std::vector<std::string> Words(std::string_view line)
{
    std::vector<std::string> words;
    for (size_t at = 0; (at = line.find_first_not_of(" \t\r", at)) != line.npos && line[at] != '#';) {
        const bool isQuoted = line[at] == '"';
        const size_t from = at + isQuoted;
        const size_t end = std::min(isQuoted ? line.find('"', from) : line.find_first_of(" \t\r", from), line.size());
        words.emplace_back(line.substr(from, end - from));
        at = std::min(end + isQuoted, line.size());
    }
    return words;
}

std::filesystem::path NewFolder()
{
    std::random_device number;
    const auto folder = std::filesystem::temp_directory_path() / fmt::format("tour-{:08x}", number());
    std::filesystem::create_directories(folder);
    return folder;
}

}

Run::Run(const Tour::Settings& settings)
    : settings(settings)
    , folder_(NewFolder())
{
}

Run::~Run()
{
    picture_.reset();
    client_.reset();
    std::error_code ignored;
    std::filesystem::remove_all(folder_, ignored);
}

void Run::Start()
{
    picture_.reset();
    client_.reset();
    servers_.players = folder_ / "servers";
    client_ = std::make_unique<Client>(Client::Settings { .servers = servers_,
        .folder = folder_ / "device",
        .packs = packs,
        .width = settings.width,
        .hasPlainFonts = settings.pictures.empty() });
    if (settings.isWatched)
        Show();
    servers_ = { servers_.players, {}, client_->servers.web.Port(), client_->servers.world.Port(), client_->servers.game.Port() };
}

Client& Run::TheClient()
{
    return client_ ? *client_ : throw std::runtime_error("there is no client yet: begin with \"player known\" or \"player new\"");
}

/// Whoever watches gets every frame, as in the game's own window.
void Run::Show()
{
    picture_ = std::make_unique<Picture>(*client_->ui, Screen::Shown);
    picture_->eases = true;
    client_->world.phases.drawing.Add([this] { picture_->Draw(); });
}

void Run::Shoot(const std::string& file)
{
    if (settings.pictures.empty())
        return;
    if (!picture_)
        picture_ = std::make_unique<Picture>(*TheClient().ui, Screen::Hidden);
    picture_->Save(settings.pictures / file);
}

/// One of many alike is clicked by what it says.
bool Run::ClickText(const std::string& text)
{
    for (const auto& label : TheUi().object->FindAll<Label>()) {
        if (label->text != text)
            continue;
        TheUi().Click(*label);
        return true;
    }
    return false;
}

void Run::Click(const std::string& id)
{
    TheClient().PassUntil([] { return !UIViewManager::instance().IsMoving(); }, 5);
    for (int tries = 80;; --tries) {
        TheClient().Pass(0.12); // a screen refuses to open right after another
        try {
            return ClickText(id) ? void() : TheUi().Click(id);
        } catch (const std::exception&) {
            if (tries == 0)
                throw;
        }
    }
}

std::string Run::Shown()
{
    std::vector<std::string> names;
    for (const auto& view : TheUi().object->FindAll<View>())
        names.push_back(view->object->name);
    const std::string says = TheUi().Find("txtContent") ? fmt::format(" (\"{}\")", TheUi().TextOf("txtContent")) : "";
    return fmt::format("in the scene {} show {}{}", TheClient().world.Get<Scenes>().Active(), fmt::join(names, ", "), says);
}

void Run::Do(const std::vector<std::string>& words)
{
    const auto known = AllWords().find(words.front());
    if (known == AllWords().end())
        throw std::runtime_error(fmt::format("\"{}\" is no step of a tour", words.front()));
    const auto& [least, most, act] = known->second;
    if (words.size() <= least || words.size() > most + 1)
        throw std::runtime_error(fmt::format("\"{}\" takes {} to {} words", words.front(), least, most));
    act(*this, words);
}

}

void Tour::Play(const std::filesystem::path& file, const Settings& settings)
{
    tour::Run run(settings);
    const std::string text = text::ReadFile(file);
    int row = 0;
    for (size_t at = 0; at < text.size(); at = std::min(text.find('\n', at), text.size()) + 1) {
        const std::string line = text.substr(at, text.find('\n', at) - at);
        ++row;
        const auto words = tour::Words(line);
        if (words.empty())
            continue;
        if (settings.said)
            settings.said(fmt::format("{}", fmt::join(words, " ")));
        try {
            run.Do(words);
        } catch (const std::exception& error) {
            throw std::runtime_error(fmt::format("{}:{}: {}: {}", file.string(), row, fmt::join(words, " "), error.what()));
        }
    }
}
