layout(location = 0) in vec3 position;
layout(location = 1) in vec4 frames;    // points in this frame and in the next
layout(location = 2) in vec4 trait;     // book, share of the next frame, heat, softness
layout(location = 3) in vec4 color;
layout(location = 4) in vec3 sunward;   // the sun as the billow sees it
uniform mat4 toClip;
out vec4 at, tint;
out vec3 world;
flat out vec4 what;
flat out vec3 towards;
void main()
{
    at = frames;
    what = trait;
    tint = color;
    towards = sunward;
    world = position;
    gl_Position = toClip * vec4(position, 1.0);
}
