#pragma once

#include "battle/ai/aicontroller.h"
#include "battle/fighter/character.h"

#include "platform/world.h"

// The tasks of fighters' behaviour trees. A tree begins with AiInitialize, which collects the fighter's data for all other tasks. The
// fighter's target is passed from task to task in a variable of the tree:
//
//     tree Melee target
//       Sequence
//         AiInitialize
//         Repeat
//           Selector
//             Sequence
//               CanSeeObjectList returnedObject=$target useNearest=true noSight=true
//               ...
//
// A fighter's row of base_ai may hold settings for single tasks, by their titles (`as=NAME`).

namespace task {

using Target = Var<Ref<GameObject>>;

/// Functions that every task of a fighter's tree can use. Base is Task or Condition.
template <class Base>
class Thinking : public Base {
protected:
    M::Battle::AiTree& Mind() const { return static_cast<M::Battle::AiTree&>(Base::Tree()); }
    /// Null before AiInitialize has run and after the tree has ended.
    M::Battle::AIData* Data() const { return Mind().data.get(); }
    Ref<M::Battle::Character> Me() const { return Data() ? Data()->myCharacter : nullptr; }
    double Now() const { return Mind().Now(); }
    glm::vec3 Place() const { return Base::Self()->transform->WorldPosition(); }
    glm::vec3 Forward() const { return glm::mat3(Base::Self()->transform->Matrix()) * glm::vec3(0, 0, 1); }

    Random& Chance() const { return Base::Self()->world.random; }
    float Between(float least, float most) const { return least + (most - least) * Chance().Share(); }

    /// Returns the setting for this task in the fighter's row of base_ai, or null. After the tree was enabled, only the first call returns
    /// it.
    const json::value* Setting()
    {
        const M::Battle::AIData* data = Data();
        if (!data || !data->hasJson || std::exchange(configured_, data->life) == data->life)
            return nullptr;
        return data->jsonData.if_contains(this->title);
    }

private:
    uint32_t configured_ = 0;
};

class AiTask : public Thinking<Task> { };
class AiCondition : public Thinking<Condition> { };

inline Status Result(bool isDone) { return isDone ? Status::Success : Status::Failure; }

inline Ref<M::Battle::Character> FighterOf(const Ref<GameObject>& object)
{
    return object ? object->Find<M::Battle::Character>() : nullptr;
}

/// Sets a variable of a tree, converted from text. Works for text and numbers; text that is no number doesn't change a number. Variables
/// that the tree doesn't have are ignored.
void SetVariable(Variables& variables, std::string_view name, const std::string& value);
/// Splits a text at the separator, and leaves out empty parts.
std::vector<std::string> Parts(const std::string& text, char separator = ',');
/// Writes what the task does to the log, if logging of behaviour trees is enabled.
void Note(const Task& task, std::string_view what);
/// Whether logging of behaviour trees is enabled.
bool AreNoted();

/// Finds a component on an object or on its nearest parent that has one.
template <class T>
Ref<T> FindAbove(Ref<GameObject> object)
{
    for (; object; object = object->transform->Parent()) {
        if (const Ref<T> found = object->Find<T>())
            return found;
    }
    return nullptr;
}

}
