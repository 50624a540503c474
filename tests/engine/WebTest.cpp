#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <netinet/in.h>
#include "engine/WebRequest.h"
#include "tests/helpers/TestWorld.h"

// A server for one request: receives it, sends `answer` unchanged, waits at most `waitMillis` for the client to leave, and closes the
// connection.
struct RawServer {
    explicit RawServer(std::string answer, int waitMillis = 0) {
        setenv("no_proxy", "127.0.0.1", 1);
        listener = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
        REQUIRE(bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0);
        socklen_t size = sizeof address;
        getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        listen(listener, 1);
        thread = std::thread([this, answer, waitMillis] {
            const int client = accept(listener, nullptr, nullptr);
            if (client < 0) return;
            char buffer[4096];
            heard.assign(buffer, std::max<ssize_t>(0, recv(client, buffer, sizeof buffer, 0)));
            send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
            pollfd leaving{client, POLLRDHUP, 0};
            poll(&leaving, 1, waitMillis);
            close(client);
        });
    }
    ~RawServer() {
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
    }
    std::string Url(const char* scheme = "http") const { return std::string(scheme) + "://127.0.0.1:" + std::to_string(port) + "/a"; }

    std::string heard;
    int listener = 0, port = 0;
    std::thread thread;
};

// Replaces the C library's function in this program: no host name exists, and for "slow" it takes 20 seconds to find that out.
extern "C" int getaddrinfo(const char* name, const char*, const addrinfo*, addrinfo**) {
    if (name == std::string_view("slow")) std::this_thread::sleep_for(std::chrono::seconds(20));
    return EAI_NONAME;
}

static WebReply Fetch(TestWorld& world, WebRequest request) {
    Owner owner;
    std::optional<WebReply> reply;
    owner.Start([](WebRequest wanted, std::optional<WebReply>& reply) -> Task<> {
        reply = co_await Web::Instance().Send(std::move(wanted));
    }(std::move(request), reply));
    for (int i = 0; i < 5000 && !reply; ++i) {
        world.Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    REQUIRE(reply);
    return *reply;
}

TEST_CASE("Web: every kind of failure has its own result and message") {
    struct {
        std::string answer;
        int waitMillis;
        const char* scheme;
        WebResult result;
        long status;
        std::string error, body;
    } cases[] = {
        {"HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello", 0, "http", WebResult::success, 200, "", "hello"},
        {"HTTP/1.1 503 Busy\r\nContent-Length: 4\r\n\r\nwait", 0, "http", WebResult::protocolError, 503, "HTTP/1.1 503", "wait"},
        {"HTTP/1.1 200 OK\r\nContent-Length: 50\r\n\r\nhello", 0, "http", WebResult::connectionError, 0, "Failed to receive data", "hello"},
        {"", 0, "http", WebResult::connectionError, 0, "Failed to receive data", ""},
        {"", 60'000, "http", WebResult::connectionError, 0, "Request timeout", ""},
        {"HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello", 0, "https", WebResult::connectionError, 0,
         "Unable to complete SSL connection", ""},
        {"HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nContent-Length: 5\r\n\r\nhello", 0, "http", WebResult::processingError, 200, "", ""},
        {"HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\nContent-Length: 0\r\n\r\n", 0, "http", WebResult::connectionError, 0, "",
         ""},
    };
    TestWorld world;
    for (auto& row : cases) {
        CAPTURE(row.answer);
        RawServer server(row.answer, row.waitMillis);
        const WebReply reply = Fetch(world, {.url = server.Url(row.scheme), .timeoutSeconds = row.waitMillis ? 1 : 30});
        CHECK(reply.result == row.result);
        CHECK(reply.status == row.status);
        CHECK(reply.error == StartingWith(row.error));
        CHECK(reply.body == row.body);
    }
    CHECK(Fetch(world, {.url = "http://127.0.0.1:1/"}).error == "Cannot connect to destination host");
    const std::string noName(70, 'x'); // too long for a DNS query, so it fails immediately
    unsetenv("http_proxy");            // a proxy would be asked to resolve the name
    CHECK(Fetch(world, {.url = "http://" + noName + ".x/"}).error == "Cannot resolve destination host");
    CHECK(Fetch(world, {.url = "file:///etc/passwd"}).result == WebResult::connectionError);
}

TEST_CASE("Web: a POST request sends its body and headers, and a cancelled request leaves nothing behind") {
    TestWorld world;
    RawServer server("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
    Fetch(world, {.method = "POST", .url = server.Url(), .headers = {{"Content-Type", "application/json"}}, .body = "{\"a\":1}"});
    CHECK(server.heard == StartingWith("POST /a HTTP/1.1\r\n"));
    CHECK(server.heard == Containing("Content-Type: application/json\r\n"));
    CHECK(server.heard == EndingWith("\r\n\r\n{\"a\":1}"));

    // If the server redirects the request, it must not be posted a second time.
    RawServer shop("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok");
    RawServer mover("HTTP/1.1 302 Found\r\nContent-Length: 0\r\nLocation: " + shop.Url() + "\r\n\r\n");
    CHECK(Fetch(world, {.method = "POST", .url = mover.Url(), .body = "buy"}).body == "ok");
    CHECK(shop.heard == StartingWith("GET /a"));
    RawServer moved("HTTP/1.1 308 Moved\r\nContent-Length: 0\r\nLocation: /b\r\n\r\n");
    const WebReply reply = Fetch(world, {.method = "POST", .url = moved.Url(), .body = "buy", .followsRedirects = false});
    CHECK(reply.movedTo == moved.Url().replace(moved.Url().size() - 1, 1, "b"));

    RawServer silent("", 60'000);
    {
        Owner popup;
        popup.Start(Web::Instance().Send({.url = silent.Url()}));
        world.Frame();
    }
    CHECK(Owner::RunningCount() == 0);
}

TEST_CASE("Web: a reply that is longer than allowed is rejected") {
    TestWorld world;
    auto fetch = [&](const std::string& body, WebRequest request) {
        RawServer server(fmt::format("HTTP/1.1 200 OK\r\nContent-Length: {}\r\n\r\n{}", body.size(), body));
        request.url = server.Url();
        return Fetch(world, request);
    };
    CHECK(fetch("hello", {.maxBytes = 5}).body == "hello");
    for (const WebReply& reply : {fetch("hello", {.maxBytes = 4}), fetch(std::string(30'000'000, 'x'), {})}) {
        CHECK(reply.result == WebResult::processingError);
        CHECK(reply.body.empty());
    }
}

TEST_CASE("Web: a slow server doesn't delay other requests") {
    TestWorld world;
    RawServer slow("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\na", 60'000), quick("HTTP/1.1 200 OK\r\nContent-Length: 1\r\n\r\nb");
    Owner owner;
    const Pending<WebReply> late = owner.Start(Web::Instance().Send({.url = slow.Url()}));
    CHECK(Fetch(world, {.url = quick.Url()}).body == "b");
    CHECK_FALSE(late.IsDone());
}

TEST_CASE("Web: a request that is cancelled doesn't wait for the name server") {
    TestWorld world;
    unsetenv("http_proxy"); // a proxy would be asked to resolve the name
    const auto begun = std::chrono::steady_clock::now();
    {
        Owner popup;
        popup.Start(Web::Instance().Send({.url = "http://slow/"}));
        world.Frame();
    }
    CHECK(std::chrono::steady_clock::now() - begun < std::chrono::seconds(10));
}
