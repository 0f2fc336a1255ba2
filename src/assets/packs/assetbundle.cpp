#include "assets/packs/assetbundle.h"

#include "platform/media.h"
#include "platform/text/library.h"
#include "platform/ui/templates.h"
#include "platform/values/utf8.h"

namespace {

/// Creates an asset with this name.
template <class T>
std::shared_ptr<T> Named(std::string_view name)
{
    const auto made = std::make_shared<T>();
    made->name = name;
    return made;
}

/// Creates a picture or sound, whose source is its path in the pack.
template <class T>
std::shared_ptr<T> WithSource(std::string_view name, const std::string& pack)
{
    const auto made = Named<T>(name);
    made->src = pack + '/' + made->name;
    return made;
}

/// Creates the object for an asset that is stored in a pack.
std::shared_ptr<Asset> Make(const StoredAsset& from, const std::string& pack)
{
    switch (from.kind) {
    case AssetKind::Picture: return WithSource<Sprite>(from.name, pack);
    case AssetKind::Sound: return WithSource<AudioClip>(from.name, pack);
    case AssetKind::Template:
    case AssetKind::Scene: return Named<Template>(from.name);
    case AssetKind::Data:
    case AssetKind::Record: {
        const auto made = Named<DataAsset>(from.name);
        made->type = from.type;
        return made;
    }
    default: {
        const auto made = Named<TextAsset>(from.name);
        made->text = from.bytes;
        return made;
    }
    }
}

/// Returns the class with which the program represents this kind of asset.
const std::type_info& TypeOf(AssetKind kind)
{
    switch (kind) {
    case AssetKind::Picture: return typeid(Sprite);
    case AssetKind::Sound: return typeid(AudioClip);
    case AssetKind::Template:
    case AssetKind::Scene: return typeid(Template);
    case AssetKind::Data:
    case AssetKind::Record: return typeid(DataAsset);
    default: return typeid(TextAsset);
    }
}

/// Returns whether an asset of this kind can be returned as the wanted class.
bool Fits(AssetKind kind, const std::type_info& wanted) { return wanted == typeid(Asset) || wanted == TypeOf(kind); }

/// Returns whether the asset is a text that describes objects or settings.
bool IsTemplate(const StoredAsset& stored)
{
    return stored.kind == AssetKind::Template || stored.kind == AssetKind::Scene || stored.kind == AssetKind::Data;
}

/// Reads the content texts of a pack. Since they can refer to each other, all are read again if one has changed.
void ReadTexts(const PackFile& file)
{
    static std::map<std::string, text::File, std::less<>> known; // by the name of the asset; that of the file is for messages
    std::vector<text::File> added;
    bool isChanged = false;
    for (const StoredAsset& stored : file.Assets()) {
        if (stored.kind != AssetKind::Content)
            continue;
        const text::File latest { std::string(stored.file.empty() ? stored.name : stored.file), std::string(stored.bytes) };
        const auto [place, isNew] = known.try_emplace(std::string(stored.name), latest);
        isChanged |= place->second.text != latest.text;
        place->second = latest;
        if (isNew)
            added.push_back(latest);
    }
    if (isChanged) {
        text::Clear();
        added.clear();
        for (const auto& [name, text] : known)
            added.push_back(text);
    }
    if (!added.empty())
        text::Read(added);
}

}

Ref<GameObject> Template::Make(World& world, Ref<GameObject> parent, Born born) const { return templates.Make(name, world, parent, born); }

AssetBundle::AssetBundle(std::string name, std::shared_ptr<const PackFile> file, std::string* mistake)
    : name(std::move(name))
    , file_(std::move(file))
{
    for (const StoredAsset& stored : file_->Assets()) {
        if (IsTemplate(stored))
            templates.Offer(std::string(stored.name), stored.file, stored.bytes, file_);
        else if (stored.kind == AssetKind::Picture || stored.kind == AssetKind::Sound)
            media::Offer(this->name + '/' + std::string(stored.name), stored.bytes, file_);
    }
    try {
        ReadTexts(*file_);
    } catch (const std::exception& error) {
        if (!mistake)
            throw;
        *mistake = error.what();
    }
}

namespace {

/// Assets that still exist after their pack was unloaded; the key is pack, asset and class.
using Survivors = std::map<std::tuple<std::string, std::string, std::type_index>, std::weak_ptr<void>>;

Survivors& AllSurvivors()
{
    static Survivors& all = *new Survivors; // never destroyed, because the last packs are unloaded when the program ends
    return all;
}

}

AssetBundle::~AssetBundle()
{
    std::erase_if(AllSurvivors(), [](const auto& each) { return each.second.expired(); });
    for (const auto& [key, held] : held_)
        if (held.use_count() > 1)
            AllSurvivors()[{ name, values::Lower(key.first->name), key.second }] = held;
}

/// Returns an asset of an unloaded pack if there is still a pointer to it, or else null.
std::shared_ptr<void> AssetBundle::FindSurvivor(std::string_view pack, std::string_view asset, const std::type_info& type)
{
    const auto found = AllSurvivors().find({ std::string(pack), values::Lower(asset), type });
    return found == AllSurvivors().end() ? nullptr : found->second.lock();
}

std::shared_ptr<Asset> AssetBundle::LoadAsset(std::string_view asset, const std::type_info& type)
{
    const auto [begin, end] = file_->Named(asset);
    if (const auto found = std::find_if(begin, end, [&](const StoredAsset& stored) { return Fits(stored.kind, type); }); found != end) {
        auto& held = held_[{ found, TypeOf(found->kind) }];
        if (!held)
            held = Make(*found, name);
        return std::static_pointer_cast<Asset>(held);
    }
    const AssetKind kind = type == typeid(AudioClip) ? AssetKind::Sound : AssetKind::Picture;
    if (!file_->MakesAny() || !Fits(kind, type) || asset.empty())
        return nullptr;
    auto& made = made_[{ std::string(asset), kind }];
    if (!made)
        made = ::Make({ asset, kind }, name);
    return made;
}

/// Returns a settings record, which `make` creates if it isn't in memory yet.
std::shared_ptr<void> AssetBundle::LoadRecord(std::string_view record, const std::type_info& type, Making make)
{
    const auto [begin, end] = file_->Named(record);
    const std::string_view wanted = Class::Of(type).name;
    const auto found = std::find_if(
        begin, end, [&](const StoredAsset& stored) { return TypeOf(stored.kind) == typeid(DataAsset) && stored.type == wanted; });
    if (found == end)
        return nullptr;
    auto& held = held_[{ found, type }];
    if (!held) {
        const std::shared_ptr<void> made = make();
        if (found->kind == AssetKind::Record)
            ReadRecord(type, made.get(), json::parse(found->bytes));
        else
            templates.ReadData(found->name, type, made.get());
        held = made;
    }
    return held;
}

void AssetBundle::Sweep()
{
    std::erase_if(held_, [](const auto& held) { return held.second.use_count() == 1; });
    std::erase_if(made_, [](const auto& made) { return made.second.use_count() == 1; });
}
