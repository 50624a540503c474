#pragma once
#include <string>

// The terms of use and the privacy policy. In the settings each is a web address or a page of our own content in the player's language,
// "legal/terms.{lang}.html".
namespace LegalPages {

enum class Page { terms, privacy };
bool Has(Page page);
// Opens the page in the system's browser. If there is no browser, copies the page's address to the clipboard and returns false.
bool Open(Page page);

}
