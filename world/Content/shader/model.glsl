// The light on imported scenery. It follows "include shader/ink", and needs the property _MainTex.

#ifdef FRAGMENT

// The texture with the vertex colour, lit in two tones like the rest of the scene. The back of a two-sided surface is lit too.
vec4 modelColor()
{
    vec4 surface = texture(_MainTex, uv) * tint;
    vec3 normal = normalize(gl_FrontFacing ? worldNormal : -worldNormal);
    return vec4(surface.rgb * mix(SHADE, vec3(1), band(.2, .3, dot(normal, inkLight()))), surface.a);
}

#endif
