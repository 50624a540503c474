#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class SceneObject;

// Loads content that ships with the game, synchronously and by its path: "BankPopup", "Prefabs/UI/CurtainUI". Letter case doesn't matter
// in the paths of templates and scenes. For missing content, functions return null or nullopt and the caller decides whether that is an
// error. (Sprites: draw/Sprite.h.)
//
// The files are in the content folders: templates in templates/PATH.json, scenes in scenes/NAME.json.
namespace Resources {

// Returns the original object, from which callers make copies. It is loaded once and kept, so changes to it appear in all later
// copies. For a faulty file, throws one error that lists all its faults.
SceneObject* LoadTemplate(std::string_view path);
std::vector<std::string> TemplatePaths(); // sorted; capital letters as in the names of the files

// For Content.h, which loads scenes over several frames. The children of the returned object are the scene's top-level objects.
SceneObject* LoadScene(std::string_view path);
std::vector<std::string> ScenePages(std::string_view path); // the atlas groups to load before the scene is shown
bool HasScene(std::string_view path);
bool Has(std::string_view path); // whether there is such a template, scene or file

std::optional<std::string> LoadText(std::string_view file);  // a text or binary file of a content folder: "style.json"
std::optional<std::string> FindFile(std::string_view file);  // the path of such a file on this machine
std::vector<std::string> ListFiles(std::string_view folder); // all files below the folder, as sorted paths relative to it

// Files in earlier folders take precedence. The build defines the folders; downloaded content and tests add their own.
std::vector<std::string> SetFolders(std::vector<std::string> folders); // returns the previous folders
void ForgetTemplates();                                                // destroys the loaded originals; files are read again when needed
void Reload(std::string_view file);                                    // does the same for one file that was added, changed or deleted

}
