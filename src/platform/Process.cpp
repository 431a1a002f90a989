#include "platform/Process.h"

#include <cerrno>
#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <linux/close_range.h>
#include <sys/wait.h>
#include <unistd.h>

namespace platform {

namespace {

// Runs in the new process, where only plain system calls are safe. Reports its number and, when it fails, the
// reason.
[[noreturn]] void Become(const char* const* arguments, const char* folder, int report)
{
    int number = getpid();
    (void)!write(report, &number, sizeof number);

    sigset_t none;
    sigemptyset(&none);
    sigprocmask(SIG_SETMASK, &none, nullptr);
    signal(SIGPIPE, SIG_DFL);
    close_range(3, ~0U, CLOSE_RANGE_CLOEXEC); // the host's files are not the program's

    if (!folder || chdir(folder) == 0) {
        char* const* values = const_cast<char* const*>(arguments);
        if (std::strchr(arguments[0], '/'))
            execv(arguments[0], values); // never hands a document to a shell
        else
            execvp(arguments[0], values);
    }
    int error = errno;
    (void)!write(report, &error, sizeof error);
    _exit(127);
}

bool ReadNumber(int file, int& number)
{
    ssize_t length;
    do {
        length = read(file, &number, sizeof number);
    } while (length < 0 && errno == EINTR);
    return length == sizeof number;
}

int WaitForExit(pid_t process)
{
    int status = 0;
    while (waitpid(process, &status, 0) < 0)
        if (errno != EINTR)
            return 0; // the host collects all exit codes itself
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

} // namespace

// A program that nobody waits for is started by an intermediate process, so that the system adopts it and no
// finished one is left behind in the host.
bool StartProcess(const char* const* arguments, const char* folder, bool wait, int& result)
{
    int report[2];
    if (pipe2(report, O_CLOEXEC) != 0)
        return false;
    pid_t child = fork();
    if (child == 0) {
        if (!wait) {
            setsid();
            if (fork() != 0)
                _exit(0);
        }
        Become(arguments, folder, report[1]);
    }
    int error = child < 0 ? errno : 0;
    close(report[1]);
    int number = 0;
    if (child > 0 && !ReadNumber(report[0], number))
        error = EAGAIN;
    else if (child > 0)
        ReadNumber(report[0], error);
    close(report[0]);
    if (child > 0) {
        int exitCode = WaitForExit(child);
        result = wait ? exitCode : number;
    }
    errno = error;
    return error == 0;
}

} // namespace platform
