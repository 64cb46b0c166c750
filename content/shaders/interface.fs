// SPECIAL is for what is grey or fades at an edge, BEHIND for what blurs the picture behind it.
in vec2 at;
in vec4 tint;
uniform sampler2D page;
uniform vec2 pixels;
#ifdef SPECIAL
uniform float grey;
uniform vec4 box;
uniform vec2 fade;
#endif
out vec4 result;

void main()
{
#ifdef BEHIND
    // The sharp picture is gone before the colour has half its strength.
    result = vec4(texture(page, gl_FragCoord.xy / pixels).rgb * (1.0 - tint.a) + tint.rgb, 1) * min(tint.a * 2.0, 1.0);
#else
    result = texture(page, at) * tint;
#endif
#ifdef SPECIAL
    result.rgb = mix(result.rgb, vec3(dot(result.rgb, vec3(0.299, 0.587, 0.114)) * 0.8), grey);
    vec2 inside = clamp(min(gl_FragCoord.xy - box.xy, box.zw - gl_FragCoord.xy) / fade, 0, 1);
    result *= inside.x * inside.y;
#endif
}
