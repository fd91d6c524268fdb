/** The rooms, which are the folders of src/: each may import from those before it, and its styles win over theirs. */
export const rooms =
  'base shared platform store net common navigation sdks map banZones web location media community caught fish catches reports tides weather waters sync objects tracks account home app main.tsx'.split(
    ' ',
  )
