#include "data/base/table.h"

namespace tables {

namespace {

std::vector<Known>& List()
{
    static std::vector<Known> list; // made on first use: registrations run before main in no fixed order
    return list;
}

}

const std::vector<Known>& All() { return List(); }

bool Add(const Known& table)
{
    List().push_back(table);
    return true;
}

}
