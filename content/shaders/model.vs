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
    const float WIRE = 9.0, wireRadius = 0.005;
    if (surface != WIRE) return;
    gl_Position = toClip * (place + vec4(facing * max(0.0, gl_Position.w * pixel * 0.65 - wireRadius), 0.0));
    facing = vec3(0.0, 1.0, 0.0);   // all round it, or it would be striped
}
