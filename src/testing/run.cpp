#include "testing/run.h"

#include "boot/program/picture.h"
#include "core/device/desktop.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "core/scenes.h"
#include "core/uservo.h"
#include "data/base/build.h"
#include "net/codec/msgcoder.h"
#include "net/socketserver.h"
#include "platform/text/sheet.h"
#include "platform/text/terms.h"
#include "platform/ui/richtext.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "servers/registry.h"
#include "servers/residents.h"
#include "servers/traditional.h"
#include "testing/faults.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/uiviewmanager.h"

#include <random>

namespace tour {

namespace {

/// A quick device, for which the game chooses high picture quality at its first start. So a tour's pictures look the same on all machines.
struct QuickDevice : Desktop {
    std::string Call(std::string_view type, std::string_view method, const json::array& arguments) override
    {
        static const std::map<std::string_view, std::string> facts { { "GetCpuCores", "8" }, { "GetMaxCpuFreq", "4000000" },
            { "GetTotalMemory", "16000000" } };
        const auto fact = facts.find(method);
        return fact != facts.end() ? fact->second : Desktop::Call(type, method, arguments);
    }
};

/// Creates a temporary folder for what the tour's device and servers store.
std::filesystem::path NewFolder()
{
    std::random_device number;
    const auto folder = std::filesystem::temp_directory_path() / fmt::format("tour-{:08x}", number());
    std::filesystem::create_directories(folder);
    return folder;
}

/// Returns the Chinese translations of an English name from the tables, which have a column for each language.
std::vector<std::string> NamesOf(const std::string& english)
{
    static const auto names = [] {
        constexpr std::string_view suffix = "_lang_hans";
        std::multimap<std::string, std::string> names;
        for (const auto& folder : tables::ContentFolders("src"))
            for (const auto& file : std::filesystem::directory_iterator(folder)) {
                if (file.path().extension() != ".tsv")
                    continue;
                const text::Sheet sheet = text::Sheet::Read(file);
                for (size_t chinese = 0; chinese < sheet.columns.size(); ++chinese) {
                    const std::string& column = sheet.columns[chinese];
                    const auto own = std::ranges::find(sheet.columns, column.substr(0, column.find(suffix)));
                    for (const auto& row : column.ends_with(suffix) && own != sheet.columns.end() ? sheet.rows : decltype(sheet.rows)())
                        names.emplace(row.cells[size_t(own - sheet.columns.begin())], row.cells[chinese]);
                }
            }
        return names;
    }();
    std::vector<std::string> found;
    for (auto [name, end] = names.equal_range(english); name != end; ++name)
        found.push_back(name->second);
    return found;
}

/// Returns an argument as it is in a Chinese world, where residents have other names: "Wren", or "keys=Wren".
std::string WithChineseName(std::string word)
{
    for (const server::Resident& resident : server::Residents()) {
        const std::string_view name = resident.name.en;
        if (word == name || word.ends_with("=" + std::string(name)))
            return word.replace(word.size() - name.size(), name.size(), server::Say(resident.name));
    }
    return word;
}

/// Returns the faults that are still there half a second later. Others don't count, such as texts that fly past each other.
std::vector<std::string> LastingFaults(Run& run)
{
    std::vector<std::string> faults = FindFaults(run.TheUi());
    if (faults.empty())
        return faults;
    run.TheClient().Pass(0.5);
    const std::vector<std::string> later = FindFaults(run.TheUi());
    std::erase_if(faults, [&](const std::string& fault) { return std::ranges::find(later, fault) == later.end(); });
    return faults;
}

}

Run::Run(const Tour::Settings& settings)
    : settings(settings)
    , folder_(NewFolder())
    , formerListener_(std::exchange(onFailure, [this](const Failure& failure) {
        failures_.push_back(fmt::format("caught: {} {}: {}", failure.object, failure.operation, failure.cause));
    }))
{
    RememberOrigins();
}

Run::~Run()
{
    picture_.reset();
    client_.reset();
    onFailure = std::move(formerListener_);
    std::error_code ignored;
    std::filesystem::remove_all(folder_, ignored);
}

void Run::Start()
{
    picture_.reset();
    const std::optional<double> now = client_ ? std::optional(client_->world.clock.WallNow()) : std::nullopt;
    client_.reset();
    servers_.players = folder_ / "servers";
    client_ = std::make_unique<Client>(Client::Settings { .servers = servers_,
        .folder = folder_ / "device",
        .packs = packs,
        .width = settings.sheet.x,
        .height = settings.sheet.y,
        .remote = settings.servers,
        .hasPlainFonts = false });
    if (now)
        client_->world.clock.WallNow(*now); // continues on the day that the tour has reached
    if (!settings.language.empty() && !std::exchange(hasLanguage_, true))
        GlobalData::I()->ChooseLanguage(settings.language);
    client_->world.Get<Popups>().areOff = !hasPopups;
    client_->world.Get<text::Terms>().marksMissing = true;
    templates.Forget(); // templates that were read before may contain marks for missing texts
    client_->servers.build += hasOtherVersion;
    client_->servers.heard = [this](const WireRequest& request) { Hear(request); };
    if (settings.isWatched)
        Show();
    else if (settings.servers.empty()) // in real time, the quality has to suit this machine
        Phone::Use(std::make_unique<QuickDevice>());
    servers_ = { .players = servers_.players,
        .salt = servers_.salt + 1, // as each start of the servers has another one
        .web = client_->servers.web.Port(),
        .world = client_->servers.world.Port(),
        .game = client_->servers.game.Port() };
}

/// Records a request that the client has sent, and refuses it if the tour wants that.
void Run::Hear(const WireRequest& request)
{
    requests.push_back({ request.name, request.parameters, SocketServer::IsAwaited() });
    if (!server::Known().answers.contains(request.name))
        failures_.push_back(fmt::format("the local game server has no answer to {}", request.name));
    if (const auto refusal = refusals.find(request.name); refusal != refusals.end()) {
        const std::string text = refusal->second;
        refusals.erase(refusal);
        throw server::Refusal({ text.c_str(), text.c_str() });
    }
}

Client& Run::TheClient()
{
    return client_ ? *client_ : throw std::runtime_error("there is no client yet: begin with \"player known\" or \"player new\"");
}

std::string Run::Account()
{
    return TheClient().servers.zones.PlayerOf(
        { { "openid", UserVO::openid }, { "sessionkey", UserVO::sessionkey }, { "zoneid", UserVO::zoneid } });
}

/// Shows every frame in a window, as the game does.
void Run::Show()
{
    picture_ = std::make_unique<Picture>(*client_->ui, Screen::Shown);
    picture_->eases = true;
    client_->world.phases.drawing.Add([this] { picture_->Draw(); });
}

void Run::Shoot(const std::filesystem::path& file)
{
    if (!picture_)
        picture_ = std::make_unique<Picture>(*TheClient().ui, Screen::Hidden);
    picture_->Save(file);
}

void Run::Until(const std::function<bool()>& condition, double seconds, const std::function<std::string()>& instead)
{
    if (TheClient().PassUntil(condition, seconds))
        return;
    CheckFailures(); // these failures are the likely cause
    throw std::runtime_error(instead ? instead() : fmt::format("this did not happen in {} s; {}", seconds, Shown()));
}

void Run::Settle()
{
    TheClient().Pass(0.12); // the game refuses to open two screens within a tenth of a second
    TheClient().PassUntil([] { return !UIViewManager::instance().IsMoving(); }, 5);
    TheClient().Pass(0.1);
}

std::vector<std::string> Run::Meant(const std::string& text)
{
    std::vector<std::string> meant { text };
    if (!settings.language.empty())
        std::ranges::copy(TheClient().world.Get<text::Terms>().Translations(text), std::back_inserter(meant));
    if (settings.language.starts_with("zh"))
        for (const std::string& name : NamesOf(text))
            meant.push_back(settings.language == "zh-TW" ? server::Traditional(name) : name);
    return meant;
}

std::vector<Ref<Label>> Run::FindTexts(const std::string& text)
{
    const std::vector<std::string> meant = Meant(text);
    std::vector<Ref<Label>> labels = TheUi().object->FindAll<Label>();
    std::erase_if(labels, [&](const Ref<Label>& label) {
        std::string shown = label->text;
        if (std::ranges::find(meant, shown) != meant.end())
            return false;
        std::erase(shown, '\n'); // some Chinese names are written from top to bottom
        return std::ranges::find(meant, shown) == meant.end();
    });
    return labels;
}

Ref<Label> Run::FindText(const std::string& text)
{
    const auto labels = FindTexts(text);
    return labels.empty() ? nullptr : labels.front();
}

void Run::Patiently(const std::function<void(int32_t tries)>& touch)
{
    TheClient().PassUntil([] { return !UIViewManager::instance().IsMoving(); }, 5);
    constexpr int32_t most = 80;
    for (int32_t tries = 0;; ++tries) {
        TheClient().Pass(0.12);
        try {
            return touch(tries);
        } catch (const std::exception&) {
            if (tries == most)
                throw;
        }
    }
}

void Run::Click(const std::string& id)
{
    Patiently([&](int32_t tries) {
        constexpr int32_t patience = 40; // how many times only the first of several labels is tried, as it may be covered for a moment
        const auto labels = FindTexts(id); // `id` may also be the text of a label
        return labels.empty() ? TheUi().Click(id) : TheUi().Click(*labels[size_t(std::max(0, tries - patience)) % labels.size()]);
    });
}

std::string Run::Shown()
{
    std::vector<std::string> names;
    for (const auto& view : TheUi().object->FindAll<View>())
        names.push_back(view->object->name);
    const std::string says = TheUi().Find("txtContent") ? fmt::format(" (\"{}\")", TheUi().TextOf("txtContent")) : "";
    return fmt::format("in the scene {} show {}{}", TheClient().world.Get<Scenes>().Active(), fmt::join(names, ", "), says);
}

void Run::Do(const std::vector<std::string>& line)
{
    const auto found = AllWords().find(line.front());
    if (found == AllWords().end())
        throw std::runtime_error(fmt::format("\"{}\" is no step of a tour; --words lists them", line.front()));
    const Word& word = found->second;
    Args args(std::vector(line.begin() + 1, line.end()));
    if (settings.language.starts_with("zh"))
        std::ranges::transform(args, args.begin(), WithChineseName);
    if (const auto [least, most] = word.Arguments(); args.size() < least || args.size() > most)
        throw std::runtime_error(fmt::format("this is written \"{}\"", word.usage));
    ++steps;
    word.act(*this, args);
    Look();
}

/// Looks for faults once no view moves any more. This happens after each step, because the next one might close a view.
void Run::Look()
{
    CheckFailures();
    if (!client_ || !client_->ui || !client_->PassUntil([] { return !UIViewManager::instance().IsMoving(); }, 1))
        return;
    const std::vector<std::string> faults = LastingFaults(*this);
    CheckFailures();
    if (settings.found)
        std::ranges::for_each(faults, settings.found);
    else if (!faults.empty())
        throw std::runtime_error(fmt::format("the screen has faults:\n  {}", fmt::join(faults, "\n  ")));
    if (settings.looked)
        settings.looked(*this);
}

void Run::CheckFailures()
{
    if (client_ && client_->servers.game.changes) // the tour changes the server's answers, so the client may fail
        return ForgiveFailures();
    const std::vector<std::string> failures = std::exchange(failures_, {});
    if (!failures.empty())
        throw std::runtime_error(values::Join(failures, "\n  "));
}

void Run::ForgiveFailures()
{
    for (const std::string& failure : std::exchange(failures_, {}))
        spdlog::info("{}", failure);
}

}
