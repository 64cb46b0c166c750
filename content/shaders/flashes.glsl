// Gun flashes and fires.
uniform vec4 flashes[Flashes];      // place and reach
uniform vec3 flashColors[Flashes];
