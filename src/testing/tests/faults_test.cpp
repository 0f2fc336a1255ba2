#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "testing/faults.h"

#include "testing/game.h"

namespace {

/// Windows with one fault each, and windows without any. In the former, the element with the fault has the id "it".
constexpr auto windows = R"(<Templates>
  <View name="CutText"><Column at="center" w="200" look="window">
    <Label id="it" text="A name that is far too long for this"/></Column></View>
  <View name="TwoTexts"><Column at="center" w="400" look="window" gap="-20"><Label id="first" text="First"/>
    <Label id="it" text="Second"/></Column></View>
  <View name="OffScreen"><Column at="center" w="400" look="window">
    <Button id="it" at="right" x="-700" text="Away"/></Column></View>
  <View name="BesideWindow"><Column at="center" w="400" look="window">
    <Button id="it" at="right" x="-200" text="Away"/></Column></View>
  <View name="Key"><Column at="center" w="400" look="window">
    <Label id="it" text="mail/empty"/></Column></View>
  <View name="Letter"><Column at="center" w="400" look="window">
    <Label id="it" text="&#x13000;"/></Column></View>
  <View name="Picture"><Column at="center" w="400" look="window">
    <Image id="it" src="icon/nosuchthing"/></Column></View>
  <View name="Empty"><Column at="center" w="400" look="window">
    <Button id="it"/></Column></View>
  <View name="Meant"><Column at="center" w="200" look="window" meant="cut">
    <Label text="A name that is far too long for this"/></Column></View>
  <View name="Good"><Column at="center" w="400" look="window" gap="8"><Label text="Three days ago…"/><Button icon="ui/close"/>
    <Button at="top right" x="-10" y="-10" icon="ui/close"/><Label text="A long text that has several lines, since it wraps." wrap="true"/>
    <ScrollView h="40"><Button text="In sight"/><Button text="Below"/></ScrollView></Column></View>
  <View name="Signs"><Column at="center" w="400" look="window">
    <Label id="it" text="Guild：none"/></Column></View>
  <View name="Number"><Column at="center" w="400" look="window">
    <Label id="it" text="More by 8.700001 %, or 1.45 %."/></Column></View>
</Templates>)";

}

TEST_F(GameTest, ScreensTellTheirFaults)
{
    RememberOrigins();
    templates.LoadText("Faulty.xml", windows);
    const std::pair<const char*, const char*> cases[] {
        { "CutText", "CutText/it (Faulty.xml:3): \"A name that is far to…\" is cut off" },
        { "TwoTexts", "TwoTexts/it (Faulty.xml:5): \"Second\" lies over \"First\" of TwoTexts/first (Faulty.xml:4)" },
        { "OffScreen", "OffScreen/it (Faulty.xml:7): can't be reached: it lies outside the screen" },
        { "BesideWindow", "BesideWindow/it (Faulty.xml:9): can't be reached: it lies outside of BesideWindow/Column (Faulty.xml:8)" },
        { "Key", "Key/it (Faulty.xml:11): shows the key \"mail/empty\" instead of a text" },
        { "Letter", "Letter/it (Faulty.xml:13): the fonts lack a letter of \"\U00013000\"" },
        { "Picture", "Picture/it (Faulty.xml:15): there is no picture \"icon/nosuchthing\"" },
        { "Empty", "Empty/it (Faulty.xml:17): has neither text nor picture" },
        { "Signs", "Signs/it (Faulty.xml:24): \"Guild：none\" is in the wrong language" },
        { "Number", "Number/it (Faulty.xml:26): \"More by 8.700001 %, or 1.45 %.\" isn't rounded" },
        { "Meant", "" },
        { "Good", "" },
    };
    for (const auto& [view, fault] : cases) {
        const Ref<GameObject> shown = client.ui->Open(view);
        client.Pass(0.1);
        EXPECT_EQ(values::Join(FindFaults(*client.ui), "\n"), fault);
        shown->Destroy(When::Now);
    }
}
