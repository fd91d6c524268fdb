import { useEffect, useEffectEvent } from 'react'
import { holdBackKey } from '../../platform/backKey'

/** While something lies over its page, the back key belongs to it. */
export function useBackKey(shown: boolean, pressed: () => void) {
  const press = useEffectEvent(pressed)
  useEffect(() => (shown ? holdBackKey(() => press()) : undefined), [shown])
}
