// How much of the sun reaches a place: things that stand in its way are seen in a picture of their depths, which View.AddLights gives.
uniform sampler2D shadows;
uniform mat4 toShadows;

float sunAt(vec3 place, float margin, float softness)
{
    vec3 at = (toShadows * vec4(place, 1.0)).xyz * 0.5 + 0.5;
    if (any(lessThan(at.xy, vec2(0.002))) || any(greaterThan(at.xy, vec2(0.998))) || at.z > 1.0) return 1.0;
    vec2 pixel = softness / vec2(textureSize(shadows, 0));
    float lit = 0.0;
    for (int y = -1; y <= 1; y++)
        for (int x = -1; x <= 1; x++) lit += step(at.z - margin, textureLod(shadows, at.xy + vec2(x, y) * pixel, 0.0).r);
    return lit / 9.0;
}
