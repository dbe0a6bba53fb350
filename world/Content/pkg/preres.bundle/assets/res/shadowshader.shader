// The shadow camera's replacement shader: the silhouette, in every channel.
pass
  cull  off

fragment
  void main()
  {
      result = vec4(1);
  }
