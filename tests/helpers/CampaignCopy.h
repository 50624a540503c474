#pragma once
#include <filesystem>
#include "engine/files/Resources.h"

// Copies the campaign's level files into a folder and uses them there as long as this object exists, so that a test can save levels
// without changing the real ones.
struct CampaignCopy {
    explicit CampaignCopy(const std::string& folder) : former(Resources::SetFolders({})) {
        Resources::SetFolders(former);
        const std::filesystem::path from = std::filesystem::path(*Resources::FindFile("levels/campaign/1.level")).parent_path(),
                                    to = folder + "/content/levels/campaign";
        std::filesystem::create_directories(to);
        std::filesystem::copy(from, to, std::filesystem::copy_options::skip_existing | std::filesystem::copy_options::recursive);
        std::vector<std::string> all = former;
        all.insert(all.begin(), folder + "/content");
        Resources::SetFolders(all);
    }
    ~CampaignCopy() { Resources::SetFolders(former); }
    CampaignCopy(const CampaignCopy&) = delete;

private:
    std::vector<std::string> former;
};
