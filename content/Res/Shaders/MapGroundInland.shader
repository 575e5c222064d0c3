like: Res/Shaders/MapGround

// Where no water is near there is less to draw.
#define INLAND
