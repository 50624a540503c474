#include "ui/widgets/ExtraPanel.h"
#include "ui/screens/CommonPopup.h"

void ExtraPanel::SetPopup(CommonPopup& host) {
    popup = &host;
    PostInit();
}
