#include "ui/helpers/ResourcesHelper.h"
#include <fmt/format.h>
#include "engine/EngineLog.h"
#include "engine/files/Resources.h"

SceneObject& ResourcesHelper::InstantiateTemplate(const std::string& templatePath) {
    if (templatePath.empty()) throw ArgumentError("Nothing can be instantiated: the path of the template is empty");
    SceneObject* original = Resources::LoadTemplate(templatePath);
    if (!original) throw InvalidOperationError(fmt::format("There is no template at \"{}\" ", templatePath));
    return original->Copy();
}
SceneObject& ResourcesHelper::InstantiateUITemplate(const std::string& ui) { return InstantiateTemplate("Prefabs/Ui/" + ui); }

SceneObject& ResourcesHelper::CloneChildSceneObject(const SceneObject& original) {
    SceneObject& copy = original.Copy();
    copy.transform->SetPosition(original.transform->Position());
    copy.transform->SetLocalAngle(original.transform->Angle());
    return copy;
}

static SpriteRef FindSprite(const std::string& path, std::string_view complaint) {
    const Sprite* sprite = Sprite::Find(path);
    if (!sprite) EngineLog::Write(LogLevel::error, "", fmt::format("{}: {}", complaint, path));
    return sprite;
}
SpriteRef ResourcesHelper::LoadIcon(const std::string& iconId) { return FindSprite("Sprites/Icons/" + iconId, "Can't find icon"); }
SpriteRef ResourcesHelper::LoadSprite(const std::string& path) { return FindSprite(path, "Can't find sprite in path"); }

// A popup that asks the player to try again when content can't be loaded. If several files are missing at the same time, for
// example the pictures of all houses in a town, the popup is shown only once.
struct Question {
    Addrs::ConnectionErrorPopup popup;
    std::optional<CompletionSource<>> answer;
};
static Question connection, damage;

void Addrs::SetConnectionErrorPopup(ConnectionErrorPopup popup) { connection = {std::move(popup), {}}; }
void Addrs::SetDamagedPopup(ConnectionErrorPopup popup) { damage = {std::move(popup), {}}; }
Pending<> Addrs::AskToRetry(bool isDamaged) {
    auto& [popup, answer] = isDamaged && damage.popup ? damage : connection;
    if (!answer || answer->IsDone()) {
        answer.emplace();
        if (popup) popup([retry = *answer]() mutable { retry.Set(); });
        else EngineLog::Write(LogLevel::error, "Addrs", "Content can't be loaded, and no popup is set that asks the player to try again");
    }
    return answer->Get();
}
