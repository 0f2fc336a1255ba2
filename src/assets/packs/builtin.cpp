#include "assets/packs/builtin.h"

#include "assets/packs/content.h"
#include "assets/packs/programfiles.h"
#include "assets/packs/sourcepacks.h"

#include "core/theworld.h"
#include "platform/text/terms.h"
#include "platform/ui/theme.h"

namespace {

/// The pack that is part of the program. Its theme and texts are read as soon as it is opened.
struct Pack {
    explicit Pack(World& world)
        : bundle(std::string(Content::builtIn),
              sourcepacks::InUse() ? sourcepacks::Find(std::string(Content::builtIn)) : PackFile::Open(world.Get<ProgramFiles>().BuiltIn()))
    {
        if (const auto theme = bundle.Load<TextAsset>("theme"))
            theme::Current().LoadText("theme.xml", theme->text);
        if (const auto texts = bundle.Load<TextAsset>("texts"))
            world.Get<text::Terms>().Read(texts->text);
    }
    AssetBundle bundle;
};

}

AssetBundle& BuiltInPack() { return TheWorld().Get<Pack>().bundle; }
