layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 3) in float surface;
uniform mat4 toWorld, toClip;
uniform vec3 eye;
uniform float pixel;     // the width of one, a unit away
void main()
{
    vec3 place = (toWorld * vec4(position, 1.0)).xyz;
    gl_Position = toClip * vec4(place, 1.0);
    gl_Position += toClip * vec4(mat3(toWorld) * normal * pixel * gl_Position.w, 0.0);
    // Behind all of the model, or its parts would have edges too.
    vec4 behind = toClip * vec4(place + normalize(place - eye) * 10.0, 1.0);
    gl_Position.z = behind.z / behind.w * gl_Position.w;
    if (surface == Surface_Wire) gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
}
