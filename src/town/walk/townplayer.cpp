/*
 * Compares two positions axis by axis, with a tighter limit for height.
 */
#include "town/walk/townplayer.h"

bool UserVo::LimitCompare(const UserVo& target) const
{
    const glm::vec3 away = glm::abs(target.position - position);
    return away.x > 0.7f || away.z > 0.7f || away.y > 0.15f;
}
