import { useEffect, useState } from 'react'
import type { LibraryPhoto, PhotoLibrary } from '../photos/PhotoLibrary'

/** The address of a thumbnail, made once its tile comes near to the screen; an empty text when that fails. */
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
