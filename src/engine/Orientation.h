#pragma once

namespace Device {

// How a phone or tablet is held. Undefined: this machine can't be turned.
enum class Orientation { Undefined, Portrait, Landscape };
inline Orientation orientation = Orientation::Undefined;            // set by the page that we run in; by tests

}
