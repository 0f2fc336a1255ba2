#include "assets/packs/sourcepacks.h"

#include "assets/packs/assetbundle.h"
#include "assets/packs/content.h"

namespace sourcepacks {

namespace {

struct Packs {
    Content content;
    std::map<std::string, std::shared_ptr<const PackFile>> files;
};

std::unique_ptr<Packs> packs;
int without = 0; // number of existing instances of `Without`

}

void Use()
{
    if (packs)
        return;
    packs = std::make_unique<Packs>();
    for (const auto& [name, pack] : packs->content.packs)
        AssetBundle(name, Find(name)); // the constructor registers the pack's templates and texts
}

bool InUse() { return packs && without == 0; }

std::shared_ptr<const PackFile> Find(const std::string& pack)
{
    if (!InUse() || !packs->content.packs.contains(pack))
        return nullptr;
    auto& file = packs->files[pack];
    if (!file)
        file = PackFile::FromBytes(packs->content.Write(pack));
    return file;
}

Without::Without() { ++without; }
Without::~Without() { --without; }

}
