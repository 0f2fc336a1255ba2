// Draws the portraits of heroes and others from their 3D figures, and the maps of places from their scenery, and stores them as files for
// the packs. Run it in the source tree after changes of their looks: `build/daily/portraits`, or only for some kinds:
// `build/daily/portraits heroes mounts`.
#include "battle/hud/panels/minimap.h"
#include "core/awards.h"
#include "core/log.h"
#include "data/base/dbhandle.h"
#include "data/dress/rows.h"
#include "data/fights/rows.h"
#include "data/heroes/rolelooks.h"
#include "data/heroes/rows.h"
#include "data/mounts/rows.h"
#include "platform/gameobject.h"
#include "platform/stage/set.h"
#include "platform/ui/templates.h"
#include "platform/values/numbers.h"
#include "testing/client.h"

#include <SDL_image.h>

namespace {

constexpr int side = 1024; // width and height in pixels of each drawing, from which a smaller picture is made

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
Surface NewSurface(int width, int height)
{
    return { SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface };
}
uint8_t* At(const Surface& surface, int x, int y) { return static_cast<uint8_t*>(surface->pixels) + y * surface->pitch + x * 4; }

/// Writes a picture, unless the file already contains it. Small differences are ignored, because the result of drawing varies by a few
/// shades.
void Save(const Surface& picture, const std::filesystem::path& file)
{
    constexpr int shades = 10;
    const Surface read(IMG_Load(file.c_str()), SDL_FreeSurface);
    const Surface old(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr, SDL_FreeSurface);
    const auto bytes
        = [](const Surface& each) { return std::span(static_cast<const uint8_t*>(each->pixels), size_t(each->h * each->pitch)); };
    const bool isSame = old && old->w == picture->w && !std::filesystem::is_symlink(file)
        && std::ranges::equal(bytes(old), bytes(picture), [](int before, int now) { return std::abs(before - now) <= shades; });
    if (isSame)
        return;
    std::filesystem::remove(file); // if the file is a link, only the link is replaced, and not the other picture
    IMG_SavePNG(picture.get(), file.c_str());
}

/// The part of a figure that a picture shows. Lengths are in the figure's units.
struct Cut {
    std::string pack;
    int width, height; // size of the file in pixels
    float middle, high;
    float turn;
    std::string adds {}; // added to the description of the figure
    float aside = 0;
    float tilt = 0; // rotation of the picture in degrees, so that long and thin things fit into it
    float above = .12f; // how much higher than the middle the camera is
};

// only the clips of animals have a prefix
bool IsPerson(const std::string& look) { return stage::FigureText::Read(look).skeleton->clips.empty(); }
/// Gives a person a common height, so that all faces are at the same place in their pictures.
std::string AsTall(const std::string& look) { return IsPerson(look) ? look + " build=common" : look; }

class Studio {
public:
    Studio()
    {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
        SDL_Init(SDL_INIT_VIDEO);
        window_ = SDL_CreateWindow("Portraits", 0, 0, side, side, SDL_WINDOW_OPENGL);
        renderer_ = SDL_CreateRenderer(window_, -1, SDL_RENDERER_ACCELERATED);
        stage_.emplace(window_, stage::StageSettings {});
    }

    /// Draws a figure on a transparent background. It is drawn in front of a dark and of a bright wall; pixels that are the same in both
    /// pictures belong to the figure.
    Surface Take(const stage::Body& body, const Cut& cut)
    {
        const Surface dark = Draw(body, cut, 0), bright = Draw(body, cut, 1);
        const int step = side / cut.height, left = (side - cut.width * step) / 2;
        Surface picture = NewSurface(cut.width, cut.height);
        const float sine = std::sin(glm::radians(cut.tilt)), cosine = std::cos(glm::radians(cut.tilt));
        for (int y = 0; y < cut.height; ++y)
            for (int x = 0; x < cut.width; ++x) {
                const float right = float(left + x * step) - side / 2.f, down = float(y * step) - side / 2.f;
                const auto place = [step](float at) { return std::clamp(int(std::lround(at + side / 2.f)), 0, side - step); };
                Mean(dark, bright, place(cosine * right + sine * down), place(cosine * down - sine * right), step, At(picture, x, y));
            }
        return picture;
    }

    /// Draws a place, and scales the middle of the picture to the given size.
    Surface Take(stage::Set& place, int cutWidth, int cutHeight, int width, int height)
    {
        place.Draw(*stage_);
        const Surface all = NewSurface(side, side);
        SDL_RenderReadPixels(renderer_, nullptr, SDL_PIXELFORMAT_RGBA32, all->pixels, all->pitch);
        Surface picture = NewSurface(width, height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                int sum[3] = {}, count = 0;
                const auto from = [](int at, int points, int cut) { return (side - cut) / 2 + at * cut / points; };
                for (int down = from(y, height, cutHeight); down < std::max(from(y + 1, height, cutHeight), from(y, height, cutHeight) + 1);
                    ++down)
                    for (int right = from(x, width, cutWidth); right < std::max(from(x + 1, width, cutWidth), from(x, width, cutWidth) + 1);
                        ++right, ++count)
                        for (int i = 0; i < 3; ++i)
                            sum[i] += At(all, right, down)[i];
                for (int i = 0; i < 3; ++i) // fewer shades give smaller files
                    At(picture, x, y)[i] = uint8_t(std::min(255, (sum[i] / count + 4) & ~7));
                At(picture, x, y)[3] = 255;
            }
        return picture;
    }

private:
    // Computes a pixel of the picture from a square of `step` by `step` pixels in both drawings.
    static void Mean(const Surface& dark, const Surface& bright, int left, int top, int step, uint8_t* to)
    {
        int sum[3] = {}, clear = 0;
        for (int y = top; y < top + step; ++y)
            for (int x = left; x < left + step; ++x) {
                for (int i = 0; i < 3; ++i)
                    sum[i] += At(dark, x, y)[i];
                clear += At(bright, x, y)[1] - At(dark, x, y)[1]; // how much of the wall can be seen
            }
        const int cover = 255 * step * step - clear;
        for (int i = 0; i < 3; ++i) // fewer shades give smaller files
            to[i] = cover > 255 ? uint8_t(std::min(255, (sum[i] * 255 / cover + 4) & ~7)) : 0;
        to[3] = uint8_t(std::min(255, (cover / (step * step) + 8) & ~15));
    }

    // Draws a figure in front of a wall with this brightness, from 0 to 1.
    Surface Draw(const stage::Body& body, const Cut& cut, float wall)
    {
        stage::Scenery land;
        land.air.fogFrom = 1e5f;
        land.air.fogTo = 1e6f;
        land.air.light = { .60f, .52f, .44f };
        land.air.shade = { .50f, .49f, .58f };
        land.air.lightWay = { -.45f, .6f, .8f };
        stage::Modeller(land.mesh).On(stage::plain).Use(glm::vec3(wall), 0, 1).Box({ 0, 1, -9 }, { 9, 9, .1f });
        land.parts.push_back({ 0, uint32_t(land.mesh.indices.size()), { 0, 1, -9 }, 14, true });
        constexpr float angle = 16;
        const float away = cut.high / 2 / std::tan(glm::radians(angle / 2));
        stage::Frame frame { { { cut.aside, cut.middle + cut.above, away }, { cut.aside, cut.middle, 0 }, angle, 1 }, &land,
            stage_->Load(land.mesh), {}, nullptr, 0 };
        stage::Actor actor = body.AsActor();
        actor.turn = cut.turn;
        stage::Cast cast(&*stage_);
        cast.Add(frame, actor);
        stage_->Draw(frame);
        Surface picture = NewSurface(side, side);
        SDL_RenderReadPixels(renderer_, nullptr, SDL_PIXELFORMAT_RGBA32, picture->pixels, picture->pitch);
        return picture;
    }

    SDL_Window* window_;
    SDL_Renderer* renderer_;
    std::optional<stage::Stage> stage_;
};

const Cut face { "icon/head", 128, 128, 1.27f, .72f, -20, " weapon=none" }, half { "icon/hero", 192, 256, 1.12f, 1.25f, -20 },
    beast { "icon/ride", 128, 128, .6f, 1.6f, -38, "", -.14f };

class Gallery {
public:
    Gallery()
        : body_(client_.world.Create("Figure")->Add<stage::Body>())
    {
    }

    // Draws the figure that a text describes, in the pose for portraits.
    void Draw(const std::string& feature, const Cut& cut, const std::string& name, const std::string& look)
    {
        body_->look = stage::FigureText::Read(AsTall(look) + cut.adds);
        body_->Play(look.find("hammer") != std::string::npos ? "portraitheavy" : "portrait", 0);
        Draw(feature, cut, name, *body_);
    }
    /// Draws a figure. If it is cut off at the top, more of it is shown until it fits.
    void Draw(const std::string& feature, Cut cut, const std::string& name, const stage::Body& body)
    {
        const float bottom = cut.middle - cut.high / 2, most = cut.high * 1.9f;
        Surface picture = studio_.Take(body, cut);
        while (IsCutOff(picture) && cut.high < most) {
            cut.high *= 1.04f;
            cut.middle = bottom + cut.high / 2;
            picture = studio_.Take(body, cut);
        }
        Save(picture, File(feature, cut.pack, name));
    }

    /// Draws several figures side by side, each in its own part of the picture.
    void DrawRow(const std::string& feature, const Cut& cut, const std::string& name, const std::vector<std::string>& looks)
    {
        const Surface row = NewSurface(cut.width * int(looks.size()), cut.height);
        for (int i = 0; i < int(looks.size()); ++i) {
            body_->look = stage::FigureText::Read(AsTall(looks[size_t(i)]) + cut.adds);
            body_->Play("portrait", 0);
            const Surface figure = studio_.Take(*body_, cut);
            SDL_SetSurfaceBlendMode(figure.get(), SDL_BLENDMODE_NONE);
            SDL_Rect place { i * cut.width, 0, cut.width, cut.height };
            SDL_BlitSurface(figure.get(), nullptr, row.get(), &place);
        }
        Save(row, File(feature, cut.pack, name));
    }

    class World& World() { return client_.world; }

    /// The position of the camera for a picture of a place, the point at which it looks, and the part of the square picture that is used.
    struct View {
        glm::vec3 eye, target;
        float angle = 36, flat = 0; // field of view in degrees; or half of the height of an orthographic picture, if `flat` isn't 0
        int cutWidth = side, cutHeight = side, width = side, height = side;
        std::function<void(stage::Air&)> weather {};
    };
    // Draws a scenery without fog, and saves the picture in this folder.
    void Draw(const std::string& folder, const std::string& name, const std::string& scenery, const View& view)
    {
        const Ref<GameObject> place = client_.world.Create("Place"), camera = client_.world.Create("Eye", place);
        const auto set = place->Add<stage::Set>();
        set->scenery = set->light = scenery;
        set->weather = [&view](stage::Air& air) {
            air.fogFrom = 1e5f;
            air.fogTo = 1e6f;
            air.fogDensity = 0;
            if (view.weather)
                view.weather(air);
        };
        const auto eye = camera->Add<stage::Eye>();
        camera->transform->WorldPosition(view.eye);
        eye->target = view.target;
        eye->angle = view.angle;
        eye->orthographicSize = view.flat;
        std::filesystem::create_directories(folder);
        body_->object->Active(false); // the portraits' figure isn't part of this picture
        Save(studio_.Take(*set, view.cutWidth, view.cutHeight, view.width, view.height), folder + "/" + name + ".png");
        body_->object->Active(true);
        place->Destroy(When::Now);
    }

    /// Makes a picture available with another name.
    static void Link(const std::string& feature, const std::string& pack, const std::string& name, const std::string& to)
    {
        const std::filesystem::path file = File(feature, pack, name);
        std::filesystem::remove(file);
        std::filesystem::create_symlink(to + ".png", file);
    }

private:
    // Returns whether the figure reaches the upper edge of the picture.
    static bool IsCutOff(const Surface& picture)
    {
        constexpr int free = 3; // number of rows at the top that must be empty
        for (int x = 0; x < picture->w; ++x)
            if (At(picture, x, free)[3] > 128)
                return true;
        return false;
    }

    static std::filesystem::path File(const std::string& feature, const std::string& pack, const std::string& name)
    {
        const auto folder = std::filesystem::path("src/features") / feature / "content" / pack;
        std::filesystem::create_directories(folder);
        return folder / (name + ".png");
    }

    Client client_;
    Studio studio_;
    Ref<stage::Body> body_;
};

/// Draws the heroes' faces and upper bodies.
void DrawHeroes(Gallery& gallery)
{
    for (const auto& role : templates.Data<RoleLooks>("RoleLooks")->roles) {
        const auto hero = DBH().GetBaseData<Base_pet>(role->id);
        for (const Cut& cut : { face, half })
            gallery.Draw("heroes", cut, hero->urlPic, role->look);
        Gallery::Link("heroes", "icon/head2", hero->urlPic, "../head/" + hero->urlPic);
        Gallery::Link("heroes", face.pack, hero->urlSwf, hero->urlPic); // other players' heroes use these names
        if (hero->lead == 0)
            continue;
        for (int phase = 2; phase <= 5; ++phase)
            Gallery::Link("heroes", face.pack, fmt::format("{}_{}", hero->urlPic, phase), hero->urlPic);
    }
}

/// Returns the description of a main role in this costume.
std::string LookIn(const Base_dress& dress)
{
    DressTable table;
    table[dress.part] = dress.urlswf;
    return RoleLooks::Dressed(RoleLooks::Of(dress.sex == 1 ? 1001 : 3000), table);
}

/// Draws the icons of the costumes: a main role who wears them, or the weapon alone. Coats get a portrait of the face as well.
void DrawCostumes(Gallery& gallery)
{
    const Cut hat { "icon/dress", 128, 128, 1.34f, .95f, -20, " weapon=none" },
        coat { "icon/dress", 128, 128, .72f, 1.1f, -20, " weapon=none" },
        wings { "icon/dress", 128, 128, .95f, 1.75f, 155, " weapon=none" },
        blade { "icon/dress", 128, 128, .52f, .74f, -20, " alone=true weapon=great", 0, 45 };
    const std::array<Cut, 4> cuts { hat, coat, wings, blade };
    for (const auto& dress : DBH().SelectDB<Base_dress>("base_dress", "expirydays = -1", "id")) {
        if (dress->part == DressTable::Body)
            gallery.Draw("dress", face, dress->head, LookIn(*dress));
        gallery.Draw("dress", cuts.at(dress->part - 1), dress->urlpic, LookIn(*dress));
    }
}

/// Draws the two main roles in costumes that are sold together. Each entry contains the costume for one sex and that for the other:
/// "d_211_212:1".
void DrawOffers(Gallery& gallery)
{
    const Cut whole { "icon/dressdiscount", 160, 256, .86f, 1.9f, -20 };
    for (const auto& offer : DBH().SelectDB<Base_dress_discount>("base_dress_discount", {}, "id")) {
        DressTable man, woman;
        for (const Award& costume : ReadAwards(offer->showaward))
            for (const int32_t id : { costume.id, values::ParseInt(costume.ex) })
                if (const auto dress = DBH().GetBaseData<Base_dress>(id))
                    (dress->sex == 1 ? man : woman)[dress->part] = dress->urlswf;
        gallery.DrawRow("dress", whole, std::to_string(offer->showpic),
            { RoleLooks::Dressed(RoleLooks::Of(1001), man), RoleLooks::Dressed(RoleLooks::Of(3000), woman) });
    }
}

/// Draws the faces of others, such as maids, whose looks a template lists.
void DrawOthers(Gallery& gallery)
{
    for (const auto& other : templates.Data<RoleLooks>("RoleLooks")->faces) {
        Cut cut = face;
        cut.pack = other->pack;
        gallery.Draw(other->feature, cut, other->name, other->look);
    }
}

/// Draws the faces of enemies, all in the same size. If several enemies share a picture, it shows the first one.
void DrawEnemies(Gallery& gallery)
{
    std::set<std::string> drawn;
    for (const auto& enemy : DBH().SelectDB<Base_enemy>("base_enemy", {}, "id")) {
        if (!drawn.insert(enemy->urlPic).second || DBH().SelectFirstDB<Base_pet>("base_pet", "urlPic = ?", "", { enemy->urlPic }))
            continue; // DrawHeroes draws the faces of heroes
        const std::string look = RoleLooks::OfEnemy(enemy->urlSwf) + " size=1";
        if (IsPerson(look)) {
            gallery.Draw("dungeons", face, enemy->urlPic, look);
            continue;
        }
        const auto model = gallery.World().Create("Beast", nullptr, Born::Inactive);
        const auto body = model->Add<stage::Body>();
        body->look = stage::FigureText::Read(look);
        body->turn = beast.turn;
        model->Active(true);
        const glm::vec3 head = body->Bone("head")->transform->WorldPosition();
        Cut cut = beast;
        cut.pack = face.pack;
        cut.high = .8f;
        cut.middle = head.y - .1f;
        cut.aside = head.x * 1.05f;
        if (const stage::Figure figure = stage::MakeFigure(look); figure.reach > figure.top * 1.2f) { // flat beasts are shown as a whole
            cut.turn = -25;
            cut.high = figure.reach * 1.5f;
            cut.middle = figure.top * .4f;
            cut.aside = 0;
            cut.above = cut.high * 1.2f;
        }
        gallery.Draw("dungeons", cut, enemy->urlPic, *body);
        model->Destroy();
    }
}

/// Draws the small maps for fights. Each shows a scene from straight above, in the size that its anchor defines. The anchor's z axis points
/// to the top of the map.
void DrawMaps(Gallery& gallery)
{
    constexpr int width = 236, height = 300;
    std::vector<std::string> scenes = stage::sceneries.Names(); // most scenes of battles have the same name as their scenery
    scenes.insert(scenes.end(), { "PVP_1V1_PaiWei", "GuildSquare" });
    for (const std::string& name : scenes) {
        if (!templates.Has(name))
            continue;
        const auto scene = templates.Make(name, gallery.World(), {}, Born::Inactive);
        if (const auto anchors = scene->FindAll<M::Battle::MiniMapAnchor>(Look::Everywhere); !anchors.empty()) {
            const Transform& corner = *anchors.front()->transform;
            const glm::vec2 size = anchors.front()->size;
            const glm::mat3 axes(corner.Matrix());
            const glm::vec3 up = glm::normalize(axes[2]), left = glm::normalize(axes[0]);
            const glm::vec3 middle = corner.WorldPosition() + up * size.y / 2.f + left * size.x / 2.f;
            // the camera is a little below the middle, because its upper side would be undefined if it looked straight down
            constexpr float high = 60, lean = .05f;
            gallery.Draw("src/battle/stages/content/sprites/minimaps", "map" + name,
                scene->FindAll<stage::Set>(Look::Everywhere).front()->scenery,
                { .eye = middle + glm::vec3(0, high, 0) - up * lean,
                    .target = middle,
                    .flat = size.y / 2,
                    .cutWidth = int(side * size.x / size.y),
                    .width = width,
                    .height = height });
        }
        scene->Destroy(When::Now);
    }
}

/// Draws the maps of the chapters. Each shows one place from above, by day, and at night for elite stages. The list of chapters has small
/// ones, since reading all the large ones would take a tenth of a second.
void DrawChapters(Gallery& gallery)
{
    struct Chapter {
        const char* scenery;
        float bright = 1;
    };
    const std::array chapters { Chapter { "Harbour" }, Chapter { "FishMarket" }, Chapter { "Driftwood" }, Chapter { "Rampart", 1.6f },
        Chapter { "SunkenStreet" }, Chapter { "DryHarbour" }, Chapter { "StarTerrace" } };
    for (size_t i = 0; i < chapters.size(); ++i)
        for (const bool isNight : { false, true }) {
            const auto weather = [isNight, bright = chapters[i].bright](stage::Air& air) {
                for (glm::vec3* light : { &air.light, &air.shade, &air.side, &air.bounce, &air.top, &air.middle, &air.low })
                    *light *= isNight ? glm::vec3(.42f, .5f, .8f) * bright : glm::vec3(bright);
            };
            Gallery::View view {
                .eye = { 0, 42, 44 }, .target = { 0, 0, -10 }, .cutHeight = side * 9 / 16, .height = side * 9 / 16, .weather = weather
            };
            const std::string folder = "src/features/dungeons/content/icon/copyselect", name = fmt::format("BG_{}_1", i + 1);
            gallery.Draw(folder, name + (isNight ? "A" : ""), chapters[i].scenery, view);
            view.width /= 4;
            view.height /= 4;
            if (!isNight)
                gallery.Draw(folder, name + "_small", chapters[i].scenery, view);
        }
}

void DrawMounts(Gallery& gallery)
{
    for (const auto& mount : DBH().SelectDB<Base_ride>("base_ride", "grade = 1", "id")) {
        const auto model = templates.Make(mount->urlSwf, gallery.World());
        gallery.Draw("mounts", beast, mount->urlPic, *model->Find<stage::Body>());
        model->Destroy();
    }
}

}

/// Usage: portraits [heroes] [enemies] [costumes] [offers] [mounts] [others] [maps] [chapters]. Without arguments, all kinds are drawn.
int main(int count, char** words)
{
    spdlog::set_level(spdlog::level::warn);
    const std::map<std::string_view, void (*)(Gallery&)> kinds { { "heroes", DrawHeroes }, { "enemies", DrawEnemies },
        { "costumes", DrawCostumes }, { "offers", DrawOffers }, { "mounts", DrawMounts }, { "others", DrawOthers }, { "maps", DrawMaps },
        { "chapters", DrawChapters } };
    for (int i = 1; i < count; ++i)
        if (!kinds.contains(words[i])) {
            fmt::print(
                stderr, "There are no \"{}\", only heroes, enemies, costumes, offers, mounts, others, maps and chapters.\n", words[i]);
            return 1;
        }
    Gallery gallery;
    for (const auto& [kind, draw] : kinds)
        if (count == 1 || std::find(words + 1, words + count, kind) != words + count)
            draw(gallery);
}
