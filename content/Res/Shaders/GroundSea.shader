like: Res/Shaders/Ground

// Where the coast is far there is neither land nor a board's side to draw.
#define OPEN_SEA
