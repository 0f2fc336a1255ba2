#include "data/base/table.h"

#include "platform/guard.h"

#include <fmt/format.h>

namespace tables {

namespace {

std::vector<Known>& List()
{
    static std::vector<Known> list; // created at the first use, because registrations run before main in no fixed order
    return list;
}

}

const std::vector<Known>& All() { return List(); }

bool Add(const Known& table)
{
    List().push_back(table);
    return true;
}

const char* NameOf(const std::type_info& rows)
{
    for (const Known& known : List()) {
        if (*known.rows == rows)
            return known.table.data();
    }
    throw std::logic_error(fmt::format("no table has rows of {}", TypeName(rows)));
}

}
