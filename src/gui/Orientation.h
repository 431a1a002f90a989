#pragma once

enum class OxOrientation { Horizontal = 1, Vertical = 2 };
