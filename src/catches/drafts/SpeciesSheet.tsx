import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { LoadState } from '../../common/loading/LoadState'
import { usePageLife } from '../../common/PageLife'
import { FishSearchSheet } from '../../fish/FishSearchSheet'
import type { CaughtFish } from '../../fish/fishEntries'
import { fetchKnownSpecies, findOwnSpecies, type KnownSpecies } from './cardApi'
import type { CatchDraft } from './catchDraft'

interface Props {
  draft: CatchDraft
  /** What the photo may show, the likeliest first. */
  seen?: readonly CaughtFish[]
  visible: boolean
  onChoose: (fish: CaughtFish) => void
  onClose: () => void
}

/** Names the fish of a catch. Most are of the few species that its user catches all the time. */
export const SpeciesSheet = observer(({ draft, visible, ...sheet }: Props) => {
  const life = usePageLife()
  const [known] = useState(
    () =>
      new LoadState<KnownSpecies, string>(life, (signal, cityCode) => fetchKnownSpecies(cityCode, signal), {
        subject: undefined,
        known: findOwnSpecies,
      }),
  )
  const cityCode = draft.place?.cityCode ?? ''
  useEffect(() => {
    if (visible) void known.turnTo(cityCode)
  }, [known, visible, cityCode])
  const { historyLog, historyCity } = known.value ?? {}
  return <FishSearchSheet {...sheet} visible={visible} own={historyLog} nearby={historyCity} />
})
