#include "assets/tests/update_test.h"
#include "assets/loading/spriteatlasmanager.h"

using M::Common::SpriteAtlas;
using M::Common::SpriteAtlasManager;

TEST_F(Update, AtlasesComeFromWhereTheirTagSays)
{
    const std::string pack = SpriteAtlasManager::PackOf("BR_Seals");
    EXPECT_EQ(pack, SpriteAtlasManager::PackOf("br_seals"));
    Write("ui/Seals.xml",
        fmt::format(R"(<Templates>
        <Data name="BR_Seals" class="SpriteAtlas" pack="{}" sprites="seal/fire,seal/water"/>
        <Data name="R_Stamps" class="SpriteAtlas" pack="built-in" sprites="stamp/won"/>
    </Templates>)",
            pack));
    Build();
    Start start(folder);
    const auto atlases = SpriteAtlasManager::CreateInstance();
    std::map<std::string, size_t> sizes;
    const auto ask = [&](const std::string& tag) {
        atlases->RequestAtlas(tag, [&sizes, tag](const Ptr<SpriteAtlas>& atlas) { sizes[tag] = atlas ? atlas->sprites.size() : 0; });
    };
    ask("R_Stamps");
    ask("BR_Seals"); // before the update, only the program's own atlases are available
    ask("B_Missing");
    ask("Seals");
    using Sizes = std::map<std::string, size_t>;
    EXPECT_EQ(sizes, (Sizes { { "R_Stamps", 1 }, { "BR_Seals", 0 } }));
    start.Enter();
    ask("BR_Seals");
    EXPECT_TRUE(start.client.PassUntil([&] { return sizes["BR_Seals"] == 2 && sizes.contains("B_Missing"); }));
    EXPECT_TRUE(AssetBundleManager::IsAssetBundleDownloaded(pack));
    atlases->UnloadSpriteAtlas("BR_Seals");
    EXPECT_FALSE(AssetBundleManager::IsAssetBundleDownloaded(pack));
}
