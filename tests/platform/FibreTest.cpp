/*
 * Starts a fibre that waits inside a catch block, lets its caller throw and nest further fibres,
 * then resumes it. The letters gathered must read "abcdef", which proves both the order of control
 * and that the waiting fibre kept its own exception.
 */
#include "platform/Fibre.h"

#include <gtest/gtest.h>
#include <string>

using platform::Fibre;

TEST(Fibre, WaitsWhileItsCallerGoesOn)
{
    std::string story;
    Fibre* waiting = nullptr;
    auto outer = [&] {
        story += "a";
        try {
            throw 1;
        } catch (int) { // still being handled while others throw and catch
            waiting = Fibre::GetCurrent();
            Fibre::Wait();
            try {
                // Rethrows what this fibre is handling: 1 gives "e", the caller's 2 would give
                // "!".
                throw;
            } catch (int number) {
                story += number == 1 ? "e" : "!";
            }
        }
    };
    EXPECT_FALSE(Fibre::Run(outer));
    story += "b";
    try {
        throw 2;
    } catch (int) {
        EXPECT_TRUE(Fibre::Run([&] {
            story += "c";
            EXPECT_TRUE(Fibre::Run([&] { story += "d"; }));
            waiting->Resume(); // from another one
            story += "f";
        }));
        EXPECT_EQ(std::uncaught_exceptions(), 0);
        EXPECT_NE(std::current_exception(), nullptr);
    }
    EXPECT_EQ(Fibre::GetCurrent(), nullptr);
    EXPECT_EQ(story, "abcdef");
    Fibre::ReleaseStacks();
}
