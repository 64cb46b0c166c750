// Turns light into a picture: film, grade, and what a camera does to it.
in vec2 at;
out vec4 result;
uniform sampler2D picture, billows, glow;
uniform float exposure, glowShare, isCutOut;
uniform vec3 gain, lift;
uniform vec3 effects;   // blur, grey, darkness
uniform float layers;   // how many blurred pictures the glow is the sum of

// Bright light runs into white as it does on film.
vec3 film(vec3 light)
{
    const mat3 into = mat3(0.59719, 0.07600, 0.02840, 0.35458, 0.90834, 0.13383, 0.04823, 0.01566, 0.83777);
    const mat3 back = mat3(1.60475, -0.10208, -0.00327, -0.53108, 1.10813, -0.07276, -0.07367, -0.00605, 1.07602);
    light = into * light;
    vec3 over = light * (light + 0.0245786) - 0.000090537, under = light * (0.983729 * light + 0.4329510) + 0.238081;
    return clamp(back * (over / under), 0.0, 1.0);
}

void main()
{
    vec4 scene = textureLod(picture, at, 0.0), air = textureLod(billows, at, 0.0);
    if (!(scene.r + scene.g + scene.b < 60000.0)) scene.rgb = vec3(1.0);
    vec3 soft = textureLod(glow, at, 0.0).rgb;
    vec3 color = (mix(scene.rgb * (1.0 - air.a) + air.rgb, soft / layers, effects.x) + soft * glowShare) * exposure;
    vec2 side = at - 0.5;
    if (isCutOut < 0.5) color *= 1.0 - 0.67 * dot(side, side);
    color = pow(film(color * 1.35), vec3(1.0 / 2.2));
    color = mix(vec3(dot(color, vec3(0.2126, 0.7152, 0.0722))), color, 1.08 * (1.0 - effects.y));
    color = mix(color, color * color * (3.0 - 2.0 * color), 0.25);
    color = (color * (gain - lift) + lift) * (1.0 - effects.z);
    // Noise too small to see keeps the sky from showing steps.
    color += (fract(sin(dot(gl_FragCoord.xy, vec2(12.9898, 78.233))) * 43758.5453) - 0.5) / 160.0;
    float cover = isCutOut > 0.5 ? max(scene.a, air.a) : 1.0;
    result = vec4(clamp(color, 0.0, 1.0) * cover, cover);
}
