// Surface, as it is kept in the models.
const int PAINT = 0, PLANKS = 1, STEEL_DECK = 2, WINDOWS = 3, FITTING = 4, HULL_SIDE = 5, SIDE_COLOR = 6, FLIGHT_DECK = 7, LAMP = 8, WIRE = 9;
