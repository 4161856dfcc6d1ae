#pragma once

#include <sys/wait.h>
#include <unistd.h>

namespace tavrel {

/// Does the work in a process of its own, as a toolkit wants it that starts and ends but once.
/// Gives what the work has answered, or 0 if it ended its process itself.
template <typename Work>
double afresh(Work work) {
    double answer = 0;
    int pipe[2];
    if (::pipe(pipe) != 0) {
        return answer;
    }
    const pid_t child = fork();
    if (child == 0) {
        answer = work();
        [[maybe_unused]] const auto written = write(pipe[1], &answer, sizeof answer);
        _exit(0);
    }
    close(pipe[1]);
    if (read(pipe[0], &answer, sizeof answer) != sizeof answer) {
        answer = 0;
    }
    close(pipe[0]);
    waitpid(child, nullptr, 0);
    return answer;
}

} // namespace tavrel
