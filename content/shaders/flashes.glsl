// Gun flashes and fires, by View.AddLights like the shadows.
uniform vec4 flashes[Flashes];      // place and reach
uniform vec3 flashColors[Flashes];
