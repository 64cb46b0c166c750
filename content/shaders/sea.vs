// A fan of points in front of the camera, which the waves move.
layout(location = 0) in vec3 spoke;   // -1 to 1 across the view, the distance, and how far off the next ring is
#include air
uniform mat4 toClip;
uniform vec2 bearing;                 // sine and cosine of the way the camera looks
uniform float halfAngle;
uniform sampler2D swellShifts, chopShifts;
uniform vec3 tiles;
uniform vec2 cells;                   // how long one cell of a tile is
uniform vec2 hullCount;               // of hulls near by, and how far their water reaches
uniform vec3 hullPlaces[Hulls], hulls[Hulls]; // half the beam, half the length, how much of it floats
uniform vec4 hullWays[Hulls];            // where it heads, and how its water line rises to starboard and ahead
out vec3 world;
out vec2 rest;                        // where the surface here would lie without waves
void main()
{
    float angle = spoke.x * halfAngle, far = spoke.y;
    vec2 way = vec2(sin(angle), cos(angle));
    way = vec2(way.x * bearing.y + way.y * bearing.x, way.y * bearing.y - way.x * bearing.x);
    rest = eye.xz + way * far;
    // Each ring reads waves as coarse as itself; where it can't show them, they fade.
    vec3 shift = textureLod(swellShifts, rest / tiles.x, max(0.0, log2(1.1 * spoke.z / cells.x))).xyz * clamp(1.3 - far / 700.0, 0.0, 1.0);
    float near = clamp(1.5 - far / 60.0, 0.0, 1.0);
    if (near > 0.0) shift += textureLod(chopShifts, rest / tiles.y, max(0.0, log2(1.1 * spoke.z / cells.y))).xyz * near;
    world = vec3(rest.x, 0.0, rest.y) + shift;
    // Beside a hull the water keeps to its line: for as far as the next ring may be, and a little more.
    int nearby = far < hullCount.y ? int(hullCount.x) : 0;
    for (int i = 0; i < nearby; i++)
    {
        vec2 off = world.xz - hullPlaces[i].xz, ahead = hullWays[i].xy;
        vec2 at = vec2(off.x * ahead.y - off.y * ahead.x, dot(off, ahead)), side = clamp(at, -hulls[i].xy, hulls[i].xy);
        float line = hullPlaces[i].y + dot(side, hullWays[i].zw), apart = min(spoke.z, FarthestRing);
        float close = smoothstep(apart + 2.5, apart, distance(at, side)) * hulls[i].z;
        world.y += (clamp(world.y, line + 0.02, line + 0.05) - world.y) * close;
    }
    gl_Position = toClip * vec4(world, 1.0);
}
