/*
 * Plays a web server for one test on a port of the local machine. The constructor opens the port
 * before its thread starts, so a client may connect at once; the thread then takes one connection
 * per reply, reads the request, keeps it and answers. The requests belong to the thread until it
 * has been joined, which GetRequests does before it hands them out.
 */
#pragma once

#include <arpa/inet.h>
#include <string>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <vector>

// Answers one connection after the other with the given replies and keeps what it was asked. With a pause, in
// milliseconds, it sends byte by byte until nobody listens.
class LocalServer {
public:
    explicit LocalServer(std::vector<std::string> replies, int pause = 0) : pause(pause)
    {
        sockaddr_in address = {};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        listener = socket(AF_INET, SOCK_STREAM, 0);
        // The port is still 0 here, so the system picks a free one and tests can run side by side;
        // getsockname then tells which.
        bind(listener, (sockaddr*)&address, size);
        listen(listener, 4);
        getsockname(listener, (sockaddr*)&address, &size);
        port = ntohs(address.sin_port);
        // Started last, since the thread uses the listener. It owns the replies, which the
        // constructor's argument wouldn't keep alive.
        thread = std::thread([this, replies = std::move(replies)] {
            for (const std::string& reply : replies)
                Answer(reply);
        });
    }
    ~LocalServer()
    {
        // Wakes a thread that waits in accept, which then fails for each remaining reply. Closing
        // has to wait for the join, or the number could be reused under the thread.
        shutdown(listener, SHUT_RDWR);
        if (thread.joinable())
            thread.join();
        close(listener);
    }

    // Blocks until every reply has had its connection, so a test has to make as many requests as
    // it gave replies.
    const std::vector<std::string>& GetRequests()
    {
        if (thread.joinable())
            thread.join();
        return requests;
    }

    uint16_t port;

private:
    static bool IsComplete(const std::string& request)
    {
        size_t end = request.find("\n\n");
        size_t length = request.find("Content-Length: ");
        if (end == std::string::npos)
            return false;
        return length == std::string::npos ||
               request.size() >= end + 2 + std::stoul(request.substr(length + 16));
    }

    void Answer(const std::string& reply)
    {
        int connection = accept(listener, nullptr, nullptr);
        if (connection < 0)
            return;
        std::string request;
        char buffer[1000];
        for (ssize_t count; !IsComplete(request) && (count = recv(connection, buffer, sizeof buffer, 0)) > 0;)
            request.append(buffer, count);
        requests.push_back(request);
        // Without the flag, a client that has hung up would end the tests with SIGPIPE.
        if (!pause)
            send(connection, reply.data(), reply.size(), MSG_NOSIGNAL);
        // Runs over an empty text if there is no pause, as the reply has gone out in one piece
        // then.
        for (char byte : pause ? reply : std::string()) {
            if (send(connection, &byte, 1, MSG_NOSIGNAL) < 0)
                break;
            std::this_thread::sleep_for(std::chrono::milliseconds(pause));
        }
        close(connection);
    }

    int listener;
    int pause;
    std::vector<std::string> requests;
    std::thread thread;
};
