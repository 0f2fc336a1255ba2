#pragma once

#include "data/base/port.h"
#include "net/socketcontroller.h"
#include "platform/any.h"

struct Base_composite;

/// The rules of the furnace that combines equal items into a better one, including the luck that the chosen items add.
class CompositeBLL : public Port {
public:
    /// Returns the row for combining items of a quality, or null if that isn't possible. `type` is 0 for soul stones and 1 for books.
    static Ptr<Base_composite> getBaseByQualityAndType(int32_t type, int32_t quality);
    /// Returns the rows of a type, the lowest quality first.
    static std::vector<Ptr<Base_composite>> getBaseByType(int32_t type);

    /// Returns the luck that the chosen equipment and items add. Heroes add none.
    int32_t LuckTotal(const std::vector<Any>& materials) const;
    /// Requests the numbers from which the luck is calculated. Until the reply, LuckTotal() returns 0.
    void GetCompositeBase(std::function<void()> cb = {});

    /// Sends a request to combine items, or to break them down. `sub` lists the ids of heroes' records, or items such as
    /// "ue_12:1,i_1001:1".
    static void Composite(int32_t type, const std::string& sub, SocketController::Answered cb, SocketController::Refused refused = {});
    static void Decomposite(const std::string& sub, SocketController::Answered cb, SocketController::Refused refused = {});

    int32_t C_Q = 0, C_Q_M = 0; // the factors for the quality of an item
    int32_t E_Q = 0, E_QM = 0, E_L = 0, E_LM = 0; // the factors for the quality and for the level of equipment
    int32_t E_S = 0, E_SM = 0; // sent by the server, but not used
};
