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

void ResourcesHelper::SetDefaultFont(Label& label) {
    if (label.LookName().empty()) label.SetLook("text");
}
