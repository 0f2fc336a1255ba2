#pragma once

#include "platform/component.h"

class Input;
class Label;

/// A panel that asks the master server for one battle server after the other, each over a new connection. `play --tools`
/// has it.
class TestSpawner : public Component {
public:
    void StartSpawn();

private:
    void OnStart() override;
    Routine Spawn(int32_t count);

    Ref<Input> ip, port, count;
    Ref<Label> txtOutput;
    RoutineHandle spawning_;
};
