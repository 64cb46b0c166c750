layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 grain;
layout(location = 3) in float surface;
layout(location = 4) in vec3 color;
layout(location = 5) in float openness;
uniform mat4 toWorld, toClip;
uniform float pixel;     // the width of one, a unit away
out vec3 world, local, facing, paint;
out vec2 metres;
out float open;
flat out float kind;
void main()
{
    vec4 place = toWorld * vec4(position, 1.0);
    world = place.xyz;
    local = position;
    facing = mat3(toWorld) * normal;
    metres = grain;
    kind = surface;
    paint = color;
    open = openness;
    gl_Position = toClip * place;
    const float wireRadius = 0.005, widest = 3.5;
    if (surface != Surface_Wire) return;
    float thick = pixel * 0.6 / wireRadius;   // for a line a pixel wide, a unit away
    // So far away that a pixel would make a rope of it: all its corners in one place, out of sight.
    if ((toClip * toWorld[3]).w * thick > widest) gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
    else gl_Position = toClip * (place + vec4(facing * wireRadius * max(0.0, gl_Position.w * thick - 1.0), 0.0));
}
