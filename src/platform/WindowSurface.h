#pragma once

namespace platform {

// What a window, or the screen, shows. The window system of each platform has its own.
class WindowSurface {
public:
    // Copies rows of 32-bit pixels, `rowLength` pixels apart, to a place that may lie partly outside. False
    // when the system refuses them.
    virtual bool PutPixels(int x, int y, int width, int height, const void* pixels, int rowLength) = 0;

protected:
    ~WindowSurface() = default;
};

} // namespace platform
