#pragma once
#include "analytics/BatchUploader.h"

// Sends the reports to the operator of the game, who learns from them how it is played.
class StatisticsModule : public BatchUploader {
public:
    explicit StatisticsModule(std::string url) : BatchUploader("StatisticsModule", "stat2", std::move(url)) {}

protected:
    WebRequest MakeRequest(const Message& message) const override;
    bool IsSentAgain(long status) const override { return status == 404 || (status >= 502 && status <= 599); }
    bool LogsEvents() const override { return true; }
};
