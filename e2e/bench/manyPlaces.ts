/** The same numbers in every run, spread evenly over some 100 km around 厦门. */
const spread = (index: number, step: number) => ((index * step) % 1) - 0.5
export const at = (index: number) => ({
  lon: 118.08 + spread(index, 0.618034),
  lat: 24.45 + spread(index, 0.754878),
})

/**
 * `num` runs from 0 to 6 and starts again, so place 9 has a 2.
 */
const place = (index: number) => ({
  id: String(index),
  name: `钓点${index}`,
  ...at(index),
  free: true,
  num: index % 7,
})

/**
 * A water lies where the place seven numbers further on does: water 0 has the centre of place 7.
 */
function water(index: number) {
  const { lon, lat } = at(index + 7)
  // 41 corners make 40 steps, so the last one comes round to the first and closes the ring, as a
  // GeoJSON polygon needs.
  const corners = Array.from({ length: 41 }, (_, corner) => {
    const angle = (corner / 40) * 2 * Math.PI
    // Five bulges: the radius swings between 0.0028 and 0.0052 degrees.
    const radius = 0.004 * (1 + 0.3 * Math.sin(5 * angle))
    return [lon + radius * Math.cos(angle), lat + radius * Math.sin(angle)]
  })
  return {
    type: 'Feature',
    properties: {
      id: index,
      water_id: `w${index}`,
      name: `水库${index}`,
      center_lat: lat,
      center_lon: lon,
    },
    geometry: { type: 'Polygon', coordinates: [corners] },
  }
}

/** What the map's server says when every region holds all these places and waters, by the call's path. */
export function crowd(places: number, waters: number): Record<string, string> {
  const types = [8, 9, 12, 17]
  // Deals the places out in turn, so that no id comes twice: the first type gets 0, 4, 8, the
  // second 1, 5, 9. A number that four doesn't divide is rounded down: 10 places give two for each
  // type.
  const groups = types.map((type, group) => ({
    type,
    geoData: Array.from({ length: places / types.length }, (_, index) => place(index * types.length + group)),
  }))
  const areas = Array.from({ length: waters }, (_, index) => water(index))
  const answer = (data: unknown) => JSON.stringify({ code: 100, msg: '', data })
  return {
    'fisherMap/newMapData': answer(groups),
    'geomClass=line': answer({ type: 'FeatureCollection', features: [] }),
    'geomClass=area': answer({ type: 'FeatureCollection', features: areas }),
  }
}
