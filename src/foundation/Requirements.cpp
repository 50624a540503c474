#include "foundation/Requirements.h"
#include "engine/EngineLog.h"
#include "engine/scene/SceneObject.h"

std::string Requirements::GetObjectPath(const SceneObject* context) {
    if (!context) return "<null>";
    const Transform* above = context->transform->Parent();
    return above ? GetObjectPath(above->object) + " > " + context->name : context->name;
}
std::string Requirements::GetObjectPath(const Component* context) { return GetObjectPath(context ? context->object : nullptr); }
void Requirements::WarnMissing(const std::string& text) { EngineLog::Write(LogLevel::warning, "", text); }
