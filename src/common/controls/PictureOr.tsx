import { type ReactNode, useState } from 'react'

interface Props {
  address: string
  /** Stands in for a picture that is missing or does not load. */
  fallback: ReactNode
  alt?: string
  className?: string
  loading?: 'lazy'
}

export function PictureOr({ address, fallback, alt = '', ...look }: Props) {
  const [failed, setFailed] = useState('')
  if (address === failed) return fallback
  return <img {...look} src={address} alt={alt} draggable={false} onError={() => setFailed(address)} />
}
