import { type ReactNode, useEffect, useState } from 'react'
import { whenNetworkReturns } from '../../net/networkReturn'

interface Props {
  address: string
  /** Stands in for a picture that is missing or does not load. */
  fallback: ReactNode
  alt?: string
  className?: string
  loading?: 'lazy'
}

/** A picture that did not come is asked for again when the network returns. */
export function PictureOr({ address, fallback, alt = '', ...look }: Props) {
  const [failed, setFailed] = useState('')
  useEffect(() => (failed ? whenNetworkReturns(() => setFailed('')) : undefined), [failed])
  if (address === failed) return fallback
  return <img {...look} src={address} alt={alt} draggable={false} onError={() => setFailed(address)} />
}
