import { type ReactNode, useEffect, useState } from 'react'
import { keepTrying } from '../../net/keepTrying'
import { withoutSize } from '../imageUrl'

interface Props {
  address: string
  /** Stands in for a picture that is missing or does not load. */
  fallback: ReactNode
  alt?: string
  className?: string
  loading?: 'lazy'
}

/** A picture that fails is asked for again until it comes. */
export function PictureOr({ address, fallback, alt = '', ...look }: Props) {
  /** An address that has failed, and where its picture has been found since. */
  const [failed, setFailed] = useState<{ address: string; found?: string }>()
  const source = failed?.address === address ? failed.found : address
  const isMissing = source === undefined
  useEffect(() => {
    if (!isMissing) return
    const leaving = new AbortController()
    keepTrying(
      () => findPicture(address),
      () => true,
      leaving.signal,
    ).then(
      found => setFailed({ address, found }),
      () => undefined,
    )
    return () => leaving.abort()
  }, [address, isMissing])
  if (!source) return fallback
  return <img {...look} src={source} alt={alt} draggable={false} onError={() => setFailed({ address })} />
}

/** Some hosts know a picture only in its own size. */
const findPicture = (address: string) => loaded(address).catch(() => loaded(withoutSize(address)))

async function loaded(address: string): Promise<string> {
  const picture = new Image()
  picture.src = address
  await picture.decode()
  return address
}
