// The great cities of the map. Still to be written.
#pragma once

namespace HotFix_Project {

class MapBigCityData {};

}  // namespace HotFix_Project
