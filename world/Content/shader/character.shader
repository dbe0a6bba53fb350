// Figures and weapons: two tones, ink lines in the folds and an outline hull. For skinned and plain meshes.
// The vertex colour is the cloth and _MainTex is painted over it. Uv2.x counts the folds around a tube (0: none);
// uv2.y runs from 0 to 1 towards an inked edge, and is -1 on skin.
include shader/ink

properties
  _MainTex           texture  clear
  _RimColor          color    0 0 0 1     // added to the outline and the rim: the flash of a hit
  _WaveColor         color    0 0 0 0     // a band that travels up a figure or along a blade; black is none
  _WaveRange         float    1           // the band's share of its period
  _WaveSpeed         float    0.5         // periods per second
  _FlowLightOn       float    0           // strength of the shimmer
  _FlowLightTex      texture  black
  _FlowLightColor    color    1 1 1 1
  _FlowLightTilling  vector   1 1 0 0     // repeats per metre (xy) and offset (zw)
  _FlowLightXSpeed   float    0
  _FlowLightZSpeed   float    0

keywords FLOW_LIGHT_ON

pass
  cull  off

shared
  varying vec2 fold;
  varying vec3 modelPosition;

vertex
  void main()
  {
      inkVertex();
      fold = vertexUv2;
      modelPosition = vertexPosition;
  }

fragment
  const vec3 WARM_SHADE = vec3(.86, .72, .74), SKIN_SHADE = vec3(.95, .84, .81), SHEEN = vec3(.33, .42, .52);

  // A line of about one pixel in each fold, tapered at both ends; it fades where the folds get too dense.
  float foldLine()
  {
      float start = .03 + .3 * fract(floor(fold.x) * .618), width = fwidth(fold.x) + 1e-5;
      float along = clamp((fold.y - start) / .72, 0, 1);
      return clamp(4.4 * along * (1 - along) - abs(fract(fold.x) - .5) / width, 0, 1) * clamp(.05 / width, 0, 1);
  }

  vec3 addInkLines(vec3 color, vec3 normal, float lit)
  {
      float dark = step(color.r + color.g + color.b, .8), folded = step(1e-6, abs(fold.x));
      color = mix(color, mix(mix(INK, color, .3), PORCELAIN, dark), .7 * foldLine());
      // Hair gets a zigzag highlight.
      float zigzag = abs(fract(fold.x * 2) - .5) - .25;
      color = mix(color, SHEEN, .5 * dark * folded * lit * band(.08, -.03, abs(normal.y - .5 + .3 * zigzag)));
      return mix(color, INK, .85 * clamp(1.8 - (1 - fold.y) / (fwidth(fold.y) + 1e-6), 0, 1));
  }

  vec3 addGlow(vec3 color, float rim)
  {
      float phase = fract(.6 * (modelPosition.y + modelPosition.z) - time * _WaveSpeed);
      float wave = max(0, 1 - abs(2 * phase - 1) / max(_WaveRange, 1e-3));
      // Mixed in, because added light does not show on white silk or steel.
      color = mix(color, _WaveColor.rgb, wave * _WaveColor.a * max(_WaveColor.r, max(_WaveColor.g, _WaveColor.b)));
  #ifdef FLOW_LIGHT_ON
      vec2 flowUv = vec2(modelPosition.x + modelPosition.z, modelPosition.y) * _FlowLightTilling.xy + _FlowLightTilling.zw;
      vec4 flow = texture(_FlowLightTex, flowUv + time * vec2(_FlowLightXSpeed, _FlowLightZSpeed));
      color = mix(color, _FlowLightColor.rgb, clamp(flow.r * flow.a * _FlowLightColor.a * _FlowLightOn, 0, 1));
  #endif
      return color + _RimColor.rgb * smoothstep(.6, 1, rim);
  }

  void main()
  {
      vec3 normal = normalize(worldNormal), view = normalize(cameraPosition - worldPosition), light = inkLight();
      vec4 paint = texture(_MainTex, uv, -1);
      vec3 color = mix(tint.rgb, paint.rgb, paint.a);

      // On skin the light is bent towards the eye, which keeps shadows off the face.
      float skin = step(fold.y, -.5);
      float lit = gl_FrontFacing ? band(.3, .05, dot(normal, normalize(light + view * (.15 + 1.3 * skin)))) : 0;
      vec3 shade = mix(mix(SHADE, WARM_SHADE, step(.2, tint.r - tint.b)), SKIN_SHADE, skin);
      float rim = 1 - abs(dot(normal, view));
      color = mix(color * mix(shade, vec3(1), lit), PAPER, .25 * lit * band(.7, .05, rim));
      result = inkFinish(addGlow(addInkLines(color, normal, lit), rim));
  }

pass
  cull  front

vertex
  // Bolder in a close-up; from the game's camera that would swallow hands and ribbons.
  void main()
  {
      float range = distance(cameraPosition, (localToWorld * vec4(vertexPosition, 1)).xyz);
      inkHull(vertexColor.a * mix(3.3, 2.3, band(9, 6, range)), vertexColor.rgb);
  }

fragment
  void main() { result = tint + vec4(_RimColor.rgb, 0); }
