/** The rooms of the house from the ground up: each may use those before it, and its styles win over theirs. */
export const rooms =
  'base platform store net common navigation sdks map web location media community fish catches reports tides weather waters sync tracks objects account home app main.tsx'.split(
    ' ',
  )
