#include "servers/residents.h"

namespace server {

std::span<const Resident> Residents()
{
    static constexpr Resident all[] { { "Corvo", 44 }, { "Wren", 43 }, { "Marlow", 39 }, { "Isolde", 52 }, { "Brannoch", 61 },
        { "Tamsin", 28 }, { "Pike", 17 }, { "Odalys", 70 }, { "Finch", 5 }, { "Sorrel", 9 }, { "Calloway", 47 }, { "Maren", 33 },
        { "Thorne", 66 }, { "Linnet", 12 }, { "Ansel", 24 }, { "Briar", 41 }, { "Cormac", 57 }, { "Delphine", 36 }, { "Ewan", 20 },
        { "Fable", 7 }, { "Garrick", 50 }, { "Hester", 45 }, { "Jory", 15 }, { "Ines", 30 }, { "Lorcan", 38 }, { "Keziah", 63 },
        { "Nolan", 26 }, { "Mirela", 42 }, { "Quill", 10 }, { "Ottilie", 55 } };
    return all;
}

bool IsResident(int64_t uid) { return uid >= firstResident && uid < firstResident + std::ssize(Residents()); }

}
