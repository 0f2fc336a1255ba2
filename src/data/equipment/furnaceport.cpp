/*
 * Finds the rows for combining items, adds up the luck of the chosen materials and sends the
 * furnace's requests. The rows come from a base table, but the luck factors come from the server,
 * so GetCompositeBase() must have been answered before LuckTotal() is of use.
 */
#include "data/equipment/furnaceport.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "platform/values/convert.h"

static const bool registered = DataPort::composite.Register();

std::vector<Ptr<Base_composite>> CompositeBLL::getBaseByType(int32_t type)
{
    std::vector<Ptr<Base_composite>> rows = Rows<Base_composite, "need_q">().All();
    // `rows` is a separate vector, so erasing leaves the table whole, and the order of the
    // remaining rows is kept.
    std::erase_if(rows, [&](const auto& row) { return row->type != type; });
    return rows;
}

Ptr<Base_composite> CompositeBLL::getBaseByQualityAndType(int32_t type, int32_t quality)
{
    const auto rows = getBaseByType(type);
    const auto found = std::ranges::find(rows, quality, &Base_composite::need_q);
    return found == rows.end() ? nullptr : *found;
}

int32_t CompositeBLL::LuckTotal(const std::vector<Any>& materials) const
{
    int32_t luck = 0;
    for (const Any& material : materials) {
        // With E_L 2 and E_Q 10, a piece of level 30 and quality 3 adds 60 + 30 = 90. A stack
        // counts once per entry, whatever its size.
        if (const auto piece = material.Record<User_equip>())
            luck += E_L * piece->lv + E_Q * piece->BaseEquip()->quality;
        else if (const auto stack = material.Record<User_item>())
            luck += C_Q * stack->BaseItem()->quality;
    }
    return luck;
}

void CompositeBLL::GetCompositeBase(std::function<void()> cb)
{
    SocketController::api("Composite.GetBase", {}, [port = Ref<CompositeBLL>(*this), cb = std::move(cb)](const json::object& reply) {
        // The port may be gone when the reply arrives; then nothing is stored and `cb` isn't
        // called.
        if (!port)
            return;
        for (const auto& [key, weight] : { std::pair("C_Q", &CompositeBLL::C_Q), { "C_Q_M", &CompositeBLL::C_Q_M },
                 { "E_Q", &CompositeBLL::E_Q }, { "E_QM", &CompositeBLL::E_QM }, { "E_L", &CompositeBLL::E_L },
                 { "E_LM", &CompositeBLL::E_LM }, { "E_S", &CompositeBLL::E_S }, { "E_SM", &CompositeBLL::E_SM } })
            if (const auto* value = reply.if_contains(key))
                (*port).*weight = values::ParsedInt(*value);
        if (cb)
            cb();
    });
}

void CompositeBLL::Composite(int32_t type, const std::string& sub, SocketController::Answered cb, SocketController::Refused refused)
{
    // Sending changes nothing locally; the outcome reaches the caller through `cb` or `refused`.
    SocketController::api("Composite.Composite", { { "type", std::to_string(type) }, { "sub", sub } }, std::move(cb), std::move(refused));
}

void CompositeBLL::Decomposite(const std::string& sub, SocketController::Answered cb, SocketController::Refused refused)
{
    SocketController::api("Composite.Decomposite", { { "sub", sub } }, std::move(cb), std::move(refused));
}
