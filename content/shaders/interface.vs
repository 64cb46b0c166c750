layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 mark;     // UiVertex.Page by its bytes: the third is Crisp
uniform mat4 toClip;
uniform vec2 pixels;
out vec2 at;
out vec4 tint;

void main()
{
    gl_Position = toClip * vec4(position, 1);
    // Slightly off the half, where letters of one word could fall to both sides.
    if (mark.z > 0.5) gl_Position.xy = floor((gl_Position.xy * 0.5 + 0.5) * pixels + 0.53) / pixels * 2 - 1;
    at = uv;
    tint = vec4(color.rgb * color.a, color.a);
}
