#pragma once
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/World.h"

// Creates copies of content that ships with the game, by resource path. If something is missing, it throws or logs an error.
namespace ResourcesHelper {

SceneObject& InstantiateTemplate(const std::string& templatePath); // throws if there is no such template
SceneObject& InstantiateUITemplate(const std::string& ui);         // ui: path below "Prefabs/Ui/"

// Both add a copy as a root of the scene. The first places the copy where the original is in the world. The second keeps the
// original's local position, which then counts from the world's origin.
SceneObject& CloneChildSceneObject(const SceneObject& original);
inline SceneObject& CloneSceneObject(const SceneObject& original) { return original.Copy(); }

SpriteRef LoadIcon(const std::string& iconId); // below "Sprites/Icons/"; empty and logged when missing
SpriteRef LoadSprite(const std::string& path);

// Sets the plain text style if the label's template names no style. There is only one typeface.
void SetDefaultFont(Label& label);
inline void SetDefaultRichFont(Label& label) { SetDefaultFont(label); }

// Both find the only component of type T, even if it is hidden. The first searches the scene, the second the loaded templates.
template<class T> T* FindFirstComponentBehaviourOnScene() { return World::FindFirst<T>(true); }
template<class T> T* FindFirstComponentBehaviourNullScene() { return World::FindInTemplates<T>(); }

}
