// A small picture as a soft part of one twice as large.
in vec2 at;
out vec4 result;
uniform sampler2D picture;
uniform vec2 pixel;
vec3 there(float x, float y) { return textureLod(picture, at + vec2(x, y) * pixel, 0.0).rgb; }
void main()
{
    result = vec4((there(-0.7, -0.7) + there(0.7, -0.7) + there(-0.7, 0.7) + there(0.7, 0.7)) * 0.25, 1.0);
}
