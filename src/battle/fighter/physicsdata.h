#pragma once

#include <cstdint>

namespace M {

/// How a fighter's body moves. Speeds are in metres per second, angles in degrees. Fighters with a row in the tables use the speeds of that
/// row instead.
struct PhysicsData {
    float walkForwardSpeed = 4, runForwardSpeed = 4;
    float runToDashTime = 3; // seconds of running until the fighter dashes
    float dashForwardSpeed = 4;
    bool rotateMoveToDir = false; // true: turns in the direction of the stick and moves forward
    float rotateSpeed = 180;
    float friction_C = 0.5f;
    bool canCrouch = true;
    int32_t crouchDelay = 2, standingDelay = 2; // frames
    bool useHorizontalAxisFB = true, useHorizontalAxisLR = true; // the axes of the stick that move the fighter
    bool canJump = true;
    float jumpForce = 20, jumpDistance = 8;
    bool cumulativeForce = true; // true: all forces of a step are added up
    int32_t multiJumps = 1;
    bool fixJuggleWeight = true;
    float weight = 70, simulatedMass = 0.3f;
    float airResistance_S = 1, airResistance_C = 0.8f;
    bool ignoreGravity = false;
    int32_t jumpDelay = 2; // frames
    float landingDelay = 0.5f; // seconds
    float groundingStartOffset = 2, groundingDistance = 3;
    float minSlopeAngle = 20, maxSlopeAngle = 45;
    float stepUpSpeed = 20, stepDownSpeed = 20, maxStepHeight = 0.3f;
    bool allowPushBack = true, allowOtherPushBack = true; // whether it pushes others, and whether others push it
    int32_t pushBackWeights = 0;
    float bodyRadius = 0.4f, bodyHeight = 1.8f; // size of the capsule that other bodies collide with
};

}
