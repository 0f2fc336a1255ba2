#pragma once

/// The forced tutorial of a new player. Screens hold back offers and pop-ups while it runs.
namespace TeachStepManage {

bool IsTeach();

}
