import { type ReactNode, useEffect, useState } from 'react'
import { whenNetworkReturns } from '../../net/networkReturn'
import { withoutSize } from '../imageUrl'

interface Props {
  address: string
  /** Stands in for a picture that is missing or does not load. */
  fallback: ReactNode
  alt?: string
  className?: string
  loading?: 'lazy'
}

/**
 * A picture that fails is asked for once more at once, now in its own size, as some hosts don't know the smaller one.
 * After that it is tried again when the network returns.
 */
export function PictureOr({ address, fallback, alt = '', ...look }: Props) {
  const [failed, setFailed] = useState({ address, times: 0 })
  const times = failed.address === address ? failed.times : 0
  const givenUp = times > 1
  useEffect(
    () => (givenUp ? whenNetworkReturns(() => setFailed({ address, times: 0 })) : undefined),
    [address, givenUp],
  )
  if (!address || givenUp) return fallback
  return (
    <img
      key={times}
      {...look}
      src={times === 0 ? address : withoutSize(address)}
      alt={alt}
      draggable={false}
      onError={() => setFailed({ address, times: times + 1 })}
    />
  )
}
