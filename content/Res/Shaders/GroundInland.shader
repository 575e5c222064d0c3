like: Res/Shaders/Ground

// Where no coast is near there is less to draw.
#define INLAND
