#include "data/fights/property.h"

#include "data/fights/rows.h"
#include "data/heroes/bondsport.h"
#include "data/heroes/rows.h"
#include "testing/ports.h"

namespace {

Property From(std::string_view text, bool isUpRate = false, std::string_view ending = "")
{
    Property property;
    property.InitValueFromJson(text, ending, isUpRate, true);
    return property;
}

}

TEST_F(PortsTest, AttributesAddUpAndScale)
{
    const Property amounts = From(R"({"hp":100,"pAtk":"12.5","crit":4,"pAtk%":0.5})"), rates = From(R"({"hp":0.1,"atkSpeed":0.2})", true);
    EXPECT_EQ((amounts + amounts).pAtk, 25);
    EXPECT_EQ((amounts - amounts).hp, 0);
    EXPECT_FLOAT_EQ((amounts * rates).hp, 110);
    EXPECT_EQ((amounts * 2).hp, 200);
    EXPECT_EQ((amounts * 2).crit, 4) << "amounts grow in life, attack and defence alone";
    EXPECT_FLOAT_EQ((rates * 2).atkSpeed, 0.6f);
    EXPECT_EQ(From(R"({"pAtk":12,"pAtk%":0.5})", false, "%").pAtk, 0.5f);
    EXPECT_EQ(amounts.GetValue("critDamageRate"), 0);
    EXPECT_ANY_THROW(From("[]"));
}

TEST_F(PortsTest, PowerIsWorkedOutOnceAndForgottenByNewRecords)
{
    Property property = From(R"({"hp":10,"pAtk":1})"); // each point of `hp` adds 0.3 to the power, and each of `pAtk` 2.3
    EXPECT_FLOAT_EQ(property.FightPower(), 5.3f);
    property.hp = 1000;
    EXPECT_FLOAT_EQ(property.FightPower(), 5.3f);
    EXPECT_FLOAT_EQ((property + Property()).FightPower(), 302.3f);
    EXPECT_FLOAT_EQ((property * 2).FightPower(), 604.6f);
}

TEST_F(PortsTest, ABondGivesMoreWithEachLevel)
{
    Base_fetters bond;
    bond.prop = R"({"hp":100,"crit":4})";
    bond.prop_up = R"({"hp":10,"crit":1})";
    const Property bonus = Port_Fetter::BonusOf(bond, 3);
    EXPECT_EQ(std::pair(bonus.hp, bonus.crit), std::pair(130.f, 7.f));
}

TEST_F(PortsTest, EnemiesGrowWithTheirLevel)
{
    Base_enemy row;
    row.hp = 100;
    row.hpAdvanceRate = 10;
    row.pAtk = 5;
    row.hpNum = 3;
    const std::vector<std::string> ratios { "2", "1", "1", "1", "0.5" }, four(4, "9");
    EXPECT_EQ(Property(row, 0).hp, 100);
    EXPECT_EQ(Property(row, 3, ratios).hp, 60);
    EXPECT_EQ(Property(row, 3, ratios).pAtk, 10);
    EXPECT_EQ(Property(row, 3, four).hp, 120);
    EXPECT_EQ(Property(row, 3).hpNum, 3);
}

TEST_F(PortsTest, AttributesAreShownByNameInTheirOrder)
{
    const Property property = From(R"({"mov":2,"mDef":0,"pAtk":119.5,"crit":0.25})");
    const std::string attack = Property::GetFieldName(PropertyField::PAtk), crit = Property::GetFieldName(PropertyField::Crit),
                      ward = Property::GetFieldName(PropertyField::MDef);
    EXPECT_FALSE(attack.empty());
    EXPECT_EQ(property.ToStringArray(), (Property::Lines { attack + ":120", ward + ":0", crit + ":0" }));
    EXPECT_EQ(property.GetFirstProBuyEquip()[0], attack + "<color=#FFE50AFF>+120</color>");
    EXPECT_EQ(property.ToStringArrayF("+")[2], crit + "+25%");
    EXPECT_EQ(property.ToDictionary(false, 1).front().first, ward);
    EXPECT_EQ(property.ToStringArrayValueOnly(), "120");
    EXPECT_EQ(Property::GetFieldName(45'099), "");
}
