like: Res/Shaders/MapGround

// Where no land is near there is less to draw.
#define OPEN_SEA
