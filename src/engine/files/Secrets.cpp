#include "engine/files/Secrets.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"

static std::string PathOf(const std::string& name) { return Files::DataFolder() + "/" + name + ".secret"; }

std::optional<std::string> Secrets::Read(const std::string& name) { return Files::Read(PathOf(name)); }
void Secrets::Write(const std::string& name, const std::string& secret) {
    if (secret.empty()) Files::Delete(PathOf(name));
    else AtomicWrite(PathOf(name), secret, Flush::later, Readers::owner);
}
