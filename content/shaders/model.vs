layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 grain;
layout(location = 3) in float surface;
layout(location = 4) in vec3 color;
layout(location = 5) in float openness;
uniform mat4 toWorld, toClip;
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
}
