layout(location = 0) in vec2 place;
layout(location = 1) in vec2 inside;   // the place in the foam's own measure
layout(location = 2) in vec4 trait;    // a FoamKind, its strength, and two values of its own
layout(location = 3) in vec2 backwards;
uniform vec4 map;                      // middle and 1 / size
out vec2 at, aft, world;
out vec4 what;
void main()
{
    at = inside;
    what = trait;
    aft = backwards;
    world = place;
    gl_Position = vec4((place - map.xy) * map.z * 2.0, 0.0, 1.0);
}
