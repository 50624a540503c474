#include <cstdio>
#include <filesystem>
#include <thread>
#include <unistd.h>
#include "engine/WebRequest.h"
#include "tests/helpers/TempFolder.h"
#include "tests/helpers/TestWorld.h"

// A server with a self-signed certificate. It stops after one connection.
struct SelfSignedServer {
    SelfSignedServer() {
        setenv("no_proxy", "127.0.0.1", 1);
        const std::string make =
            "openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=127.0.0.1 -addext subjectAltName=IP:127.0.0.1"
            " -keyout '" +
            folder + "/key' -out '" + folder + "/certificate' 2>/dev/null";
        REQUIRE(std::system(make.c_str()) == 0);
        output = popen(("exec timeout 20 openssl s_server -www -naccept 1 -accept 127.0.0.1:0 -key '" + folder + "/key' -cert '" + folder +
                        "/certificate' 2>&1")
                           .c_str(),
                       "r");
        REQUIRE(output);
        char line[512];
        while (port.empty() && std::fgets(line, sizeof line, output)) {
            const std::string text = line;
            if (text.starts_with("ACCEPT")) port = text.substr(text.rfind(':') + 1, text.find_last_not_of('\n') - text.rfind(':'));
        }
        REQUIRE(!port.empty());
    }
    ~SelfSignedServer() {
        if (output) pclose(output);
    }
    std::string Rest() {
        std::string text;
        for (int letter; (letter = std::fgetc(output)) != EOF;) text += static_cast<char>(letter);
        return text;
    }
    const TempFolder place;
    const std::string folder = place.Text();
    std::string port;
    FILE* output = nullptr;
};

TEST_CASE("Web: a self-signed certificate is refused, even on this machine") {
    TestWorld world;
    SelfSignedServer server;
    Owner owner;
    std::optional<WebReply> reply;
    owner.Start([](std::string url, std::optional<WebReply>& reply) -> Task<> {
        reply = co_await Web::Instance().Send({.url = url, .timeoutSeconds = 5});
    }("https://127.0.0.1:" + server.port + "/", reply));
    for (int i = 0; i < 6000 && !reply; ++i) {
        world.Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    REQUIRE(reply);
    CHECK(reply->result == WebResult::connectionError);
    CHECK(reply->error == "Unable to complete SSL connection");
    // The server's output shows that the client refused the certificate, and didn't fail for another reason. Older TLS libraries
    // report "unknown ca" to the server. Newer ones finish the handshake, and then end the connection without a reason.
    const std::string said = server.Rest();
    CHECK((said.find("unknown ca") != std::string::npos || said.find("1 server accepts that finished") != std::string::npos));
}
