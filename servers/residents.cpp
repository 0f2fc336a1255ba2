#include "servers/residents.h"

namespace server {

std::span<const Resident> Residents()
{
    static constexpr Resident all[] { { { "Corvo", "夜鸦" }, 44 }, { { "Wren", "云雀" }, 43 }, { { "Marlow", "老马识途" }, 39 },
        { { "Ingrid", "听雪" }, 52 }, { { "Brannoch", "铁锚" }, 61 }, { { "Tamsin", "小满" }, 28 }, { { "Pike", "梭子鱼" }, 17 },
        { { "Odalys", "海上明月" }, 70 }, { { "Finch", "雀斑" }, 5 }, { { "Sorrel", "青柠" }, 9 }, { { "Calloway", "远山" }, 47 },
        { { "Maeve", "望潮" }, 33 }, { { "Thorne", "荆棘" }, 66 }, { { "Damson", "红豆" }, 12 }, { { "Ansel", "安生" }, 24 },
        { { "Briar", "野蔷薇" }, 41 }, { { "Cormac", "老船长" }, 57 }, { { "Delphine", "海豚湾" }, 36 }, { { "Ewan", "一碗面" }, 20 },
        { { "Fable", "说书人" }, 7 }, { { "Garrick", "沉舟" }, 50 }, { { "Hester", "晚星" }, 45 }, { { "Jory", "阿九" }, 15 },
        { { "Edda", "半夏" }, 30 }, { { "Lorcan", "孤帆" }, 38 }, { { "Keziah", "桂花酿" }, 63 }, { { "Nolan", "爱吃鱼" }, 26 },
        { { "Mirela", "花狸" }, 42 }, { { "Quire", "鹅毛笔" }, 10 }, { { "Ottilie", "老船票" }, 55 } };
    return all;
}

std::string NameOf(const Player& anybody, int32_t resident)
{
    return std::string(anybody.Other(resident).Record("user").at("name").as_string());
}

bool IsResident(int64_t uid) { return uid >= firstResident && uid < firstResident + std::ssize(Residents()); }

}
