#pragma once

// What every test needs, parsed once; nothing of our own, as in the rooms.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/precompiled.h"
