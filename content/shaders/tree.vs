layout(location = 0) in vec3 foot;
layout(location = 1) in vec2 corner;   // -1 or 1 across, 0 or 1 up
layout(location = 2) in vec4 growth;   // height, kind, sun, openness
uniform mat4 toClip;
uniform vec3 right, forward, sun;
out vec2 at;
out vec3 world;
flat out vec3 towards;
flat out vec4 what;
void main()
{
    float chance = fract(foot.x * 7.31 + foot.z * 3.17), flip = chance > 0.5 ? 1.0 : -1.0;
    world = foot + right * corner.x * growth.x * 0.5 + vec3(0.0, corner.y * growth.x, 0.0);
    int kind = int(growth.y + 0.5);
    vec2 cell = vec2(kind % TreeBook_Columns, kind / TreeBook_Columns);
    at = (cell + vec2(corner.x * flip * 0.4925 + 0.5, 0.992 - corner.y * 0.985)) / vec2(TreeBook_Columns, TreeBook_Rows);
    towards = vec3(dot(sun, right) * flip, sun.y, -dot(sun, normalize(vec3(forward.x, 0.0, forward.z))));
    what = vec4(growth.yzw, chance);
    gl_Position = toClip * vec4(world, 1.0);
}
