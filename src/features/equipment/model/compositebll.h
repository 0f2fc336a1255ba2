#pragma once

#include "data/ports/port.h"
#include "net/socketcontroller.h"
#include "platform/any.h"

struct Base_composite;

/// The rules of the furnace: what like things become together, and how lucky a choice of them is.
class CompositeBLL : public Port {
public:
    /// Soul stones are of type 0, books of type 1. Null when things of that quality can't be composed.
    static Ptr<Base_composite> getBaseByQualityAndType(int32_t type, int32_t quality);
    /// The lowest quality first.
    static std::vector<Ptr<Base_composite>> getBaseByType(int32_t type);

    /// Returns the luck that equipment and items add. Heroes add nothing.
    int32_t LuckTotal(const std::vector<Any>& materials) const;
    /// Loads the numbers from which luck is computed. Until then LuckTotal returns 0.
    void GetCompositeBase(std::function<void()> cb = {});

    /// `sub` names the materials: records of heroes, or "ue_12:1,i_1001:1" to take things apart.
    static void Composite(int32_t type, const std::string& sub, SocketController::Answered cb, SocketController::Refused refused = {});
    static void Decomposite(const std::string& sub, SocketController::Answered cb, SocketController::Refused refused = {});

    int32_t C_Q = 0, C_Q_M = 0; // for each quality of an item
    int32_t E_Q = 0, E_QM = 0, E_L = 0, E_LM = 0; // for each quality and level of equipment
    int32_t E_S = 0, E_SM = 0;
};
