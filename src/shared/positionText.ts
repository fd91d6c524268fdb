import { type Position, positionUnder } from '../base/coordinates'
import { map, type Reader, text } from '../base/readers'

/** "24.4798,118.0894": latitude and longitude, as people write them and forms send them. */
export const positionText = <P extends Position>(make: (lat: number, lng: number) => P): Reader<P> =>
  map(text, written => {
    const [lat, lng, ...others] = written.split(/[,，]/)
    return others.length === 0 ? positionUnder(make)({ lat, lng }) : undefined
  })
