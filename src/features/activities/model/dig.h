#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/dungeons/challengerows.h"

struct User_experience_dig;

/// The player's gem boards in the digging game, one for each level that was begun.
class Port_Dig : public Port {
public:
    void Load(const json::value& value);
    /// Removes boards. The value contains ids of records, or objects that name a level by "edid".
    void DeleteData(const json::value& value);

    const std::vector<Ptr<Base_experience_dig>>& ListBase() { return rows_.All(); }
    Ptr<User_experience_dig> GetUserByBaseID(int32_t edid) const;

    Signal<> onValueChanged;
    RecordList<User_experience_dig> queue;

private:
    void Delete(const json::value& which);

    CachedTable<Base_experience_dig> rows_ { "base_experience_dig" };
};
