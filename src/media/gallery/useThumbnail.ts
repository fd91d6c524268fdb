import { useEffect, useState } from 'react'
import type { LibraryPhoto, PhotoLibrary } from '../photos/PhotoLibrary'

/** Asked for when its tile has come near to the screen; an empty text when there is none. */
export function useThumbnail(library: PhotoLibrary, photo: LibraryPhoto | undefined, side: number) {
  const [tile, setTile] = useState<HTMLElement | null>(null)
  const [address, setAddress] = useState<string>()
  useEffect(() => {
    if (!tile || !photo) return
    const sight = new IntersectionObserver(
      changes => {
        if (!changes.at(-1)?.isIntersecting) return
        sight.disconnect()
        library.thumbnail(photo, side).then(setAddress, () => setAddress(''))
      },
      { rootMargin: '600px' },
    )
    sight.observe(tile)
    return () => sight.disconnect()
  }, [tile, library, photo, side])
  return { tile: setTile, address }
}
