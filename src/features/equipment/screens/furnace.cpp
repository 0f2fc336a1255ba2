#include "features/equipment/screens/furnace.h"

#include "data/base/dataport.h"
#include "data/equipment/furnaceport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/equipment/model/melting.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(FurnacePanel, topMaterialList, topMaterialTextList, objPart1, rule, btn_composite, Click, oneKeyAdd, showRule)
DESCRIBE(CompositeInterface, result, resultTxt, txt_cost, txt_gold, txt_suc, composite)
DESCRIBE(DecompositionInterface, decomposite)
DESCRIBE(FurnaceSys, tabs, interface_composite, interface_decomposition, displayInterface)

// ---- The base class of both panels ----

void FurnacePanel::OnCreate()
{
    for (const auto& cell : topMaterialList)
        cell->onPointerClick = [self = Ref<FurnacePanel>(*this)](auto) { self->Click(); };
    DataPort::user->onValueChanged.Add(*this, &FurnacePanel::OnUserChanged);
}

/// Updates the panel, since the player may have got gold in a window in front of this screen.
void FurnacePanel::OnUserChanged()
{
    if (type == DisplayType::None || !Shown() || FurnaceSys::isOperating)
        return;
    Draw();
    btn_composite->grey = !chkConRight();
}

void FurnacePanel::Init(DisplayType kind)
{
    type = kind;
    resert(/*isSameType=*/false);
}

void FurnacePanel::resert(bool isSameType)
{
    if (!isSameType)
        materialDataList = New<Materials>();
    objPart1->Shown(false);
    rule->Shown(false);
    for (size_t i = 0; i < topMaterialList.size(); ++i) {
        const bool isTaken = i < materialDataList->size();
        const auto shown = isTaken ? New<CommonCellData>(*materialDataList->at(i)) : nullptr;
        if (shown)
            shown->hideNum = true;
        topMaterialList[i]->Data(shown);
        topMaterialTextList.at(i)->Shown(!isTaken);
    }
    Draw();
    btn_composite->grey = !chkConRight();
}

/// Removes all chosen materials.
void FurnacePanel::resertTop() { resert(/*isSameType=*/false); }

/// Returns the materials that the player can put into the furnace, the least valuable first: cards of heroes, or items and spare equipment.
/// Cards of main roles are left out, because the player needs them to improve these.
std::vector<FurnaceMaterial> FurnacePanel::Offers() const
{
    std::vector<FurnaceMaterial> offers;
    if (type == DisplayType::Equip)
        for (const auto& stack : DataPort::item->GetAllUserBag())
            if (stack->num > 0 && Melts(*stack->BaseItem()))
                offers.push_back({ New<CommonCellData>(stack), stack->num });
    if (type == DisplayType::SoulStone) {
        auto heroes = DataPort::pet->GetUserPetStone();
        std::ranges::stable_partition(
            // cards of heroes that aren't summoned yet are last, because they are needed for summoning
            heroes, [](const auto& hero) { return hero->lv > 0; });
        for (const auto& hero : heroes) {
            if (hero->BasePet()->IsRole())
                continue;
            // created from the table's row, since the quality of cards doesn't depend on the hero's stars
            const auto cards = New<CommonCellData>(hero->BasePet());
            cards->originData = hero;
            offers.push_back({ cards, hero->card });
        }
    }
    if (type == DisplayType::Equip)
        for (const auto& piece : DataPort::equip->GetUserEquipList(/*position=*/0)) // pieces that nobody wears
            offers.push_back({ New<CommonCellData>(piece), 1 });
    std::ranges::stable_sort(offers, {}, [](const FurnaceMaterial& offer) {
        return std::tuple(bool(offer.thing->originData.Record<User_equip>()), offer.thing->quality, offer.thing->lv);
    });
    return offers;
}

/// Opens the window in which the player chooses materials.
void FurnacePanel::Click()
{
    if (FurnaceSys::isOperating)
        return;
    MainController::OpenUI("MaterialInterface", { .callBack = [self = Ref<FurnacePanel>(*this)](Ref<GameObject> window) {
        const auto materials = self && window ? window->Find<MaterialInterface>() : nullptr;
        if (!materials)
            return;
        materials->currentDisplayType = self->type;
        materials->displayMaterials(self->Offers(), self->materialDataList, [self] {
            if (self)
                self->resert(/*isSameType=*/true);
        });
    } });
}

/// Fills the free places automatically. If nothing fits, a notice says so.
void FurnacePanel::oneKeyAdd()
{
    if (FurnaceSys::isOperating)
        return;
    if (MaterialInterface::OneKeyAddMaterial(type, Offers(), *materialDataList))
        resert(/*isSameType=*/true);
    else if (materialDataList->size() < Places())
        TipPort::ViewSys(M::Language::DebugGet(type == DisplayType::Equip ? "equipment/nothingtofill" : "equipment/toofewalike"));
}

void FurnacePanel::showRule()
{
    rule->Shown(true);
    rule->setContent(type);
}

void FurnacePanel::Burn(std::string awards)
{
    FurnaceSys::isOperating = true;
    coming_ = std::move(awards);
    world.Get<audio::Mixer>().Play("EquipUpgrade");
    Start(Run());
}

Routine FurnacePanel::Run()
{
    co_await Play();
    Finish();
}

Routine FurnacePanel::Play()
{
    objPart1->Shown(true);
    co_await Seconds(1.4); // while the fire burns
}

/// Called when the animation is over, or when the panel closes before: shows the awards.
void FurnacePanel::Finish()
{
    const std::string awards = *std::exchange(coming_, {});
    FurnaceSys::isOperating = false;
    if (!object->IsEnding())
        resert(awards.empty());
    if (!awards.empty())
        TipPort::ViewAwardList(awards);
}

void FurnacePanel::OnDisable()
{
    if (coming_)
        Finish();
}

// ---- Combining ----

/// Returns the rule for combining the chosen materials, or null.
Ptr<Base_composite> CompositeInterface::bComposite() const
{
    if (materialDataList->empty())
        return nullptr;
    // 1: books, 0: cards of heroes
    return CompositeBLL::getBaseByQualityAndType(type == DisplayType::Bible ? 1 : 0, materialDataList->front()->quality);
}

size_t CompositeInterface::Places() const
{
    const auto row = bComposite();
    return row ? static_cast<size_t>(row->materialNum) : FurnacePanel::Places();
}

/// Shows how many cards are chosen and needed, the price, and the chance of success.
void CompositeInterface::Draw()
{
    const auto row = bComposite();
    const size_t count = materialDataList->size(), needed = Places();
    txt_cost->text = !row ? "0/4"
        : count == needed ? fmt::format("<color=#5DFF00FF>{}/{}</color>", count, needed)
                          : fmt::format("<color=#FF0000FF>{}</color>/<color=#5DFF00FF>{}</color>", count, needed);
    txt_gold->text = std::to_string(row ? row->need_gold : 0);
    txt_suc->text = fmt::format("{}%", row ? row->rate : 0);
    for (size_t i = 0; i < topMaterialList.size(); ++i)
        topMaterialList[i]->Parent()->Shown(i < needed);
    result->Data(nullptr);
    resultTxt->Shown(!chkConRight());
    // if all places are filled, the player just lacks gold
    resultTxt->text = M::Language::DebugGet(count == needed ? "62" : "equipment/notready"); // "Not enough gold."
}

/// Returns whether there are as many equal materials as the rule needs, and the player has the gold for it.
bool CompositeInterface::chkConRight() const
{
    const auto row = bComposite();
    return row && (type == DisplayType::SoulStone || type == DisplayType::Bible) && std::ssize(*materialDataList) == row->materialNum
        && DataPort::user->data->gold >= row->need_gold;
}

/// Asks the server to combine the chosen cards.
void CompositeInterface::composite()
{
    if (FurnaceSys::isOperating || !chkConRight())
        return;
    std::vector<std::string> heroes;
    for (const auto& material : *materialDataList)
        if (const auto hero = material->originData.Record<User_pet>())
            heroes.push_back(std::to_string(hero->id));
    FurnaceSys::isOperating = true;
    const Ref<CompositeInterface> self(*this);
    CompositeBLL::Composite(
        /*type=*/type == DisplayType::Bible ? 1 : 0, values::Join(heroes), // as in Base_composite: 0 for soul stones, 1 for books
        [self](const json::object& reply) {
            FurnaceSys::isOperating = false;
            if (self)
                self->Answered(reply);
        },
        [](const json::object&, const std::string&) { FurnaceSys::isOperating = false; });
}

/// Called when the server has replied. If the cards couldn't be combined, the places are only emptied.
void CompositeInterface::Answered(const json::object& reply)
{
    if (values::IntIn(reply, "reason") != 1 || !reply.contains("addWards") || !Shown()) // 1: successful
        return resertTop();
    Burn(values::Text(reply.at("addWards")));
}

// ---- Breaking down ----

/// Makes the places for materials visible again. The animation hides them, and may have been interrupted.
void DecompositionInterface::Draw() { ShowPlaces(true); }

void DecompositionInterface::ShowPlaces(bool areShown)
{
    for (const auto& place : topMaterialList)
        place->Parent()->alpha = areShown ? 1 : 0;
}

/// Plays the animation: each material burns in its place, then a single large fire appears.
Routine DecompositionInterface::Play()
{
    for (size_t i = 0; i < materialDataList->size(); ++i)
        templates.Make("FurnaceSpark", *topMaterialList.at(i)->Parent());
    co_await Seconds(.7);
    ShowPlaces(false);
    objPart1->Shown(true);
    co_await Seconds(.7);
}

/// Asks the server to break the chosen things down.
void DecompositionInterface::decomposite()
{
    if (FurnaceSys::isOperating || !chkConRight())
        return;
    std::vector<std::string> things;
    for (const auto& material : *materialDataList) {
        if (const auto piece = material->originData.Record<User_equip>())
            things.push_back(fmt::format("ue_{}:1", piece->id));
        else if (const auto item = material->originData.Record<User_item>())
            things.push_back(fmt::format("i_{}:1", item->iid));
    }
    FurnaceSys::isOperating = true;
    const Ref<DecompositionInterface> self(*this);
    CompositeBLL::Decomposite(
        values::Join(things),
        [self](const json::object& reply) {
            FurnaceSys::isOperating = false;
            if (self)
                self->Answered(reply);
        },
        [](const json::object&, const std::string&) { FurnaceSys::isOperating = false; });
}

/// Called when the server has replied: plays the animation, then shows the materials that the player has got.
void DecompositionInterface::Answered(const json::object& reply)
{
    if (values::IntIn(reply, "reason") != 1 || !Shown())
        return;
    const json::value* awards = reply.if_contains("addWards");
    Burn(awards ? values::Text(*awards) : "");
}

// ---- The furnace ----

void FurnaceSys::OnCreate()
{
    UIViewController::OnCreate();
    isOperating = false;
    DataPort::composite->GetCompositeBase();
    displayInterface(1); // the panel that breaks equipment down
}

/// The tabs are disabled during a request and its animation.
void FurnaceSys::OnFrame() { tabs->touch = isOperating ? Touchable::Off : Touchable::On; }

/// Opens a panel: 0 combines cards, 1 breaks equipment down.
void FurnaceSys::displayInterface(int32_t index)
{
    const bool isComposite = index == 0;
    const DisplayType wanted = isComposite ? DisplayType::SoulStone : DisplayType::Equip;
    if (isOperating)
        return;
    interface_composite->Shown(isComposite);
    interface_decomposition->Shown(!isComposite);
    if (std::exchange(currentDisplayType, wanted) == wanted)
        return;
    if (isComposite)
        interface_composite->Init(wanted);
    else
        interface_decomposition->Init(wanted);
}
