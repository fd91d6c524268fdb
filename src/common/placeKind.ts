/** The server's numbers of the kinds of places; the map's layers of places bear the same. */
export const placeKind = {
  water: 1,
  spot: 8,
  fishingGround: 9,
  bridge: 10,
  catch: 12,
  qualityStation: 13,
  levelStation: 14,
  tideStation: 15,
  shop: 17,
  market: 18,
  marker: 19,
} as const
