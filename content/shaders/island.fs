// Land and its beaches. What the ground is made of follows from its slope and its height.
#include air
in vec3 world;
out vec4 result;
uniform sampler2D grain, ground;    // ground: slopes, sun, openness
uniform vec4 island;
uniform float isFrozen, isMirrored;
void main()
{
    if (isMirrored > 0.5 && world.y < -0.02) discard;
    vec4 here = textureLod(ground, (world.xz - island.xy) * island.z + 0.5, 0.0);
    float wide = texture(grain, world.xz / 31.0).a, fine = texture(grain, world.zx / 6.1).a;
    float wall = texture(grain, vec2(world.x + world.z, world.y * 1.7) / 11.0).a;
    float crack = texture(grain, vec2(world.x - world.z, world.y * 2.2) / 3.7).a;

    float steep = length(here.xy), rocky = smoothstep(0.95, 1.75, steep + (fine - 0.5) * 1.3 + (wide - 0.5) * 1.5);
    vec3 normal = normalize(vec3(-here.x + (fine - 0.5) * 0.5, 1.0, -here.y + (wide - 0.5) * 0.5));
    normal = normalize(normal + vec3(crack - 0.5, 0.0, wall - 0.5) * 1.1 * rocky);

    float layers = 0.5 + 0.5 * sin(world.y * 3.1 + wide * 6.0 + wall * 2.0);
    vec3 green, rock, beach;
    if (isFrozen > 0.5)
    {
        green = vec3(0.80, 0.86, 0.93) * (0.9 + 0.2 * fine);
        rock = mix(vec3(0.22, 0.42, 0.52), vec3(0.55, 0.72, 0.80), crack * 0.5 + layers * 0.3 + 0.2 * wall) * (0.75 + 0.5 * fine);
        beach = vec3(0.62, 0.78, 0.85);
    }
    else
    {
        green = mix(vec3(0.075, 0.130, 0.022), vec3(0.175, 0.185, 0.045), smoothstep(0.35, 0.7, wide)) * (0.7 + 0.6 * fine);
        green = mix(green, vec3(0.032, 0.075, 0.016) * (0.6 + 0.8 * fine), smoothstep(0.42, 0.62, wide * 0.5 + fine * 0.5) * 0.7);
        rock = mix(vec3(0.165, 0.135, 0.105), vec3(0.29, 0.235, 0.175), layers * 0.55 + wall * 0.45) * (0.55 + 0.85 * crack);
        beach = mix(vec3(0.60, 0.46, 0.29), vec3(0.72, 0.60, 0.42), fine);
    }
    vec3 color = mix(green, rock, rocky);
    color = mix(color, beach, smoothstep(0.55, 0.25, world.y + (wide - 0.5) * 0.35) * smoothstep(0.75, 0.35, steep));
    color *= mix(1.0, isFrozen > 0.5 ? 0.8 : 0.42, smoothstep(0.16, 0.04, world.y));   // wet
    vec3 light = sunLight * max(dot(normal, sun), 0.0) * here.z + ambientFor(normal) * here.w * 1.05 + sunLight * 0.05 * here.w;
    result = vec4(throughAir(color * light, world), 1.0);
}
