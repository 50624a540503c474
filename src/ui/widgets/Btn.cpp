#include "ui/widgets/Btn.h"

void GrayscaleEffect::OnCreated() {
    if (imageList.empty())
        for (Image* image : object->GetAllInChildren<Image>()) imageList.push_back(image);
    Hide();
}
void GrayscaleEffect::SetGrey(bool grey) {
    for (auto& image : imageList)
        if (image) image->grey = grey;
}
