// What a player installs: the game, without the pages that developers look at.
#include "boot/Client.h"

int main(int count, char** arguments) { return HotFix_Project::RunClient(count, arguments); }
