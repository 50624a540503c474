#pragma once
#include <string>

// The terms and the privacy policy, as the settings name them: an address on the web, or a page of our own content in the player's
// language, "legal/terms.{lang}.html".
namespace LegalPages {

enum class Page { terms, privacy };
bool Has(Page page);
bool Open(Page page);                                   // in the system's browser. False: there is none; the address is copied instead

}
