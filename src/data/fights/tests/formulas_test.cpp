/*
 * Checks the battle formulas from text to value. Each case parses a text, calculates it for a
 * fighter with a single known variable, and compares the outcome as text, so that failures and
 * missing values can stand in the same table as numbers.
 */
#include "data/fights/formulas.h"

#include "core/theworld.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <optional>

using namespace M::RPN;

namespace {

struct Fighter : RPNProperty {
    bool GetPropertyValue(const Variable& variable, RPNData& data) override
    {
        if (variable.head != "s" || variable.key != "atk")
            return false;
        // The same variable gives 3 as an integer and 2.6 otherwise, which shows the type that the
        // formula asked for.
        data.ReturnType == Kind::Int ? data.Set(int32_t(3)) : data.Set(2.6);
        return true;
    }
};

std::string Result(const char* text, Kind wanted = Kind::Double)
{
    Fighter fighter;
    RPNSimple formula;
    RPNData data { .ReturnType = wanted };
    if (!formula.Init(text, 1))
        return "no formula";
    if (!formula.Calculation(fighter, data))
        return "failed";
    return data.SetType == Kind::Bool  ? data.Bool ? "true" : "false"
        : data.SetType == Kind::Int    ? std::to_string(data.Int)
        : data.SetType == Kind::Double ? fmt::format("{:g}", data.Double)
                                       : "nothing";
}

}

TEST(Formulas, AreWorkedOutInTheirOrder)
{
    World world;
    const RunningWorld running(world);
    // Operators of equal rank go from left to right, so "10-4-3" is 3 and not 9. The suffix in
    // "s_atk_i" asks for the integer 3, while plain "s_atk" is 2.6 and fails ">=3". A minus needs
    // a left operand: "0-5" works and "-5" doesn't.
    for (const auto& [text, result] : std::initializer_list<std::pair<const char*, const char*>> { { "2*3+4", "10" }, { "2+3*4", "14" },
             { "(2+3)*4", "20" }, { "10-4-3", "3" }, { "8/4/2", "1" }, { "@max(2,7)", "7" }, { "@pow(2,10)", "1024" }, { "@ran(5,5)", "5" },
             { "@max(1+2,@min(9, 4))*2", "8" }, { "1<2 & 3>4", "false" }, { "1<2 | 3>4", "true" }, { "0.1+0.2=0.3", "true" },
             { "2 # and a remark", "2" }, { "s_atk*2", "5.2" }, { "s_atk_i>=3", "true" }, { "s_atk>=3", "false" }, { "s_atk", "nothing" },
             { "s_luck+1", "failed" }, { "5/0", "failed" }, { "0-5", "-5" }, { "-5", "failed" }, { "true+1", "failed" },
             { "(1", "no formula" }, { "", "no formula" } })
        EXPECT_EQ(Result(text), result) << text;
    // An integer result is rounded, with halves going away from zero: 2.5 becomes 3 and -2.5
    // becomes -3.
    EXPECT_EQ(Result("5/2", Kind::Int), "3");
    EXPECT_EQ(Result("0-5/2", Kind::Int), "-3");
}
