#pragma once

int GetAllocationCount(); // by this thread so far
