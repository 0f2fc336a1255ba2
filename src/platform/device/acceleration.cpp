#include "platform/device/acceleration.h"

#include <SDL.h>

namespace device {

namespace {

SDL_Sensor* OpenSensor()
{
    if (SDL_InitSubSystem(SDL_INIT_SENSOR) != 0)
        return nullptr;
    for (int i = 0; i < SDL_NumSensors(); ++i)
        if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL)
            return SDL_SensorOpen(i);
    return nullptr;
}

}

glm::vec3 Acceleration()
{
    static SDL_Sensor* const sensor = OpenSensor();
    glm::vec3 measured { 0 };
    if (sensor)
        SDL_SensorGetData(sensor, &measured.x, 3);
    return measured / -SDL_STANDARD_GRAVITY;
}

}
