#pragma once

#include "battle/ai/aicontroller.h"
#include "battle/fighter/character.h"

#include "platform/world.h"

// The tasks of fighters' trees. A tree begins with AiInitialize, which finds out who the fighter is and what it can do. All other tasks
// then know the fighter; only whom it is after goes from task to task, in the tree's variables:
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

/// What every task of a fighter's tree can ask. Base is Task or Condition.
template <class Base>
class Thinking : public Base {
protected:
    M::Battle::AiTree& Mind() const { return static_cast<M::Battle::AiTree&>(Base::Tree()); }
    /// Null before AiInitialize and after the end.
    M::Battle::AIData* Data() const { return Mind().data.get(); }
    Ref<M::Battle::Character> Me() const { return Data() ? Data()->myCharacter : nullptr; }
    double Now() const { return Mind().Now(); }
    glm::vec3 Place() const { return Base::Self()->transform->WorldPosition(); }
    glm::vec3 Forward() const { return glm::mat3(Base::Self()->transform->Matrix()) * glm::vec3(0, 0, 1); }

    Random& Chance() const { return Base::Self()->world.random; }
    float Between(float least, float most) const { return least + (most - least) * Chance().Share(); }

    /// The fighter's own setting for this task, or null. It is given once each time that the tree is switched on.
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

/// Gives a variable of a tree the value that a text holds, if it is a text or a number. A text that is no number changes nothing.
void SetVariable(Variables& variables, std::string_view name, const std::string& value);
/// Parts between the separators, without empty ones.
std::vector<std::string> Parts(const std::string& text, char separator = ',');
/// Says in the log what the task does, where that is wanted.
void Note(const Task& task, std::string_view what);
/// Whether the log tells why trees decide as they do.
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
