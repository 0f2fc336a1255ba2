#include "testing/leftovers.h"

#include "assets/packs/assetbundlemanager.h"
#include "game/attention.h"

std::string Leftovers(Client& client)
{
    int32_t uses = 0;
    for (const auto& [name, pack] : AssetBundleManager::LoadedAssetBundles)
        uses += pack->m_ReferencedCount();
    size_t elements = client.ui->object->FindAll<Widget>().size();
    for (const char* busy : { "townNames", "chatMain" }) // doesn't count what other players change there by coming, talking and leaving
        if (const auto place = client.ui->Find(busy))
            elements -= place->object->FindAll<Widget>().size();
    const bool isBlocked = client.ui->Find("TipBlock") || client.ui->Find("UIViewNoTouch");
    return fmt::format("{} views, {} elements, {} uses of packs, touches {}, guides {}", client.ui->object->FindAll<View>().size(),
        elements, uses, isBlocked ? "blocked" : "free", client.world.Get<Attention>().IsTaken() ? "hidden" : "free");
}
