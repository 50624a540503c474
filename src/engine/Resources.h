#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class SceneObject;

// Everything that ships with the game, by resource path, at once: "BankPopup", "Prefabs/UI/CurtainUI". Letter case doesn't
// matter. What is missing reads as empty; the caller decides how bad that is. (Sprites: draw/Sprite.h.)
//
// The files stand in the content folders: templates in templates/PATH.json, scenes in scenes/NAME.json.
namespace Resources {

// Loaded once and kept. Change it before copying, and all later copies have the change. A faulty file throws an error that
// names all its faults.
SceneObject* LoadTemplate(std::string_view path);
std::vector<std::string> TemplatePaths();                       // as their files are called, sorted

// For Content.h, which loads scenes over several frames. The scene's topmost objects are the children of what this returns.
SceneObject* LoadScene(std::string_view path);
std::vector<std::string> ScenePages(std::string_view path);     // the atlas groups that it wants to be ready
bool HasScene(std::string_view path);
bool Has(std::string_view path);                                // a template, a scene or a file

std::optional<std::string> LoadText(std::string_view file);     // "style.json", below any content folder; text or bytes
std::optional<std::string> FindFile(std::string_view file);     // where it lies on this machine
std::vector<std::string> ListFiles(std::string_view folder);    // below a folder, with their path from it, sorted

// Earlier folders win. Set at the start by the program, to other ones by tests.
std::vector<std::string> SetFolders(std::vector<std::string> folders);      // answers what was there before
void ForgetTemplates();                                         // files are read anew from now on
void ReadAnew(std::string_view file);                           // only this one: it has come, changed or gone

}
