import { OneAtATime } from '../../common/loading/OneAtATime'
import { loadSmall } from '../../media/loadSmall'
import { isOnPhone } from '../../media/picture'
import { mapObjects } from '../mapObjectStore'

const loading = new OneAtATime()
const loaded = new Set<string>()

/** So many at once: the user goes on with the app meanwhile. */
const atOnce = 3

/** Gets the photos of all markers, so that they are there at sea, too. Ends with the network; the next pull goes on. */
export const loadSmallPictures = () =>
  loading.run(async () => {
    const photos = mapObjects.live.flatMap(({ attachments }) => attachments)
    const missing = [...new Set(photos)].filter(photo => !isOnPhone(photo) && !loaded.has(photo)).values()
    const loadNext = async () => {
      for (const photo of missing) {
        await loadSmall(photo)
        loaded.add(photo)
      }
    }
    await Promise.all(Array.from({ length: atOnce }, loadNext)).catch(() => undefined)
  })
