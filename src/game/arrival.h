#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

/// Registers work of a feature for the player's arrival in town: `static const bool registered = OnArrival("RedDots", [] { ... });` `step`
/// is its place in the order of arrival.cpp. Throws if there is no such step.
bool OnArrival(std::string_view step, std::function<void()> work);

/// The parts of an arrival: what runs in the background from then on, what may open windows and runs once for each login, and the rest.
enum class ArrivalPart : uint8_t { Services, FirstLogin, Always };
/// Runs the registered steps of a part in their order. The main screen calls it.
void RunArrival(ArrivalPart part);
