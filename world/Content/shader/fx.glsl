// What the effect shaders share. It follows "include shader/ink", and needs the properties _Area, _TintColor and _Pull.

#ifdef VERTEX

void fxVertex()
{
    inkVertex();
    tint *= _TintColor;
#ifndef INTERFACE
    // Moving along the line of sight changes only the depth, so that uneven ground doesn't cut into a stroke.
    gl_Position = worldToClip * vec4(worldPosition + normalize(cameraPosition - worldPosition) * _Pull, 1);
#endif
}

#else

// 1 where the value is positive, with an edge one pixel wide.
float fxCover(float value)
{
    return clamp(value / max(fwidth(value), 1e-4) + .5, 0, 1);
}

// The interface is clipped to _Area (xMin, yMin, xMax, yMax in pixels; all 0 for none). The scene is fogged.
vec4 fxFinish(vec3 color, float alpha)
{
#ifdef INTERFACE
    vec2 inside = step(_Area.xy, worldPosition.xy) * step(worldPosition.xy, _Area.zw);
    return vec4(color, _Area == vec4(0) ? alpha : alpha * inside.x * inside.y);
#else
    return vec4(inkFogged(color), alpha);
#endif
}

#endif
