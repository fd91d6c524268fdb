/*
 * Shows the fishing advice of a species one kind at a time, with a row of chips to choose the
 * kind. The kinds are worked out again at each render from the species, and only the chosen label
 * is kept as state.
 */
import { useState } from 'react'
import { ChoiceChip, ChoiceChips } from '../../common/controls/ChoiceChip'
import { EmptyView } from '../../common/loading/loadStateViews'
import type { FishingRelated } from '../fishDetail'
import styles from './FishingTips.module.css'
import type { SpeciesProps } from './SpeciesTabs'

/** Advice by its kind; a kind without any is not offered. */
export function FishingTips({ fish }: SpeciesProps) {
  const offered = adviceOf(fish.fishingRelated)
  const [selected, setSelected] = useState('')
  // The initial '' matches no label, so the first kind is shown. The same fallback holds if the
  // chosen kind is not offered for another species.
  const shown = offered.find(({ label }) => label === selected) ?? offered[0]
  if (!shown) return <EmptyView />
  return (
    <>
      <ChoiceChips>
        {offered.map(({ label }) => (
          <ChoiceChip key={label} chosen={label === shown.label} onChoose={() => setSelected(label)}>
            {label}
          </ChoiceChip>
        ))}
      </ChoiceChips>
      <ul className={styles.tips}>
        {shown.tips.map(tip => (
          <li key={tip}>{tip}</li>
        ))}
      </ul>
    </>
  )
}

function adviceOf(advice?: FishingRelated): { label: string; tips: readonly string[] }[] {
  // Species without advice pass through {} and so get empty lists and undefined texts.
  const { fishingTips = [], suitableFishingSpots = [], jerkingTechniques, releaseSuggestions } = advice ?? {}
  // Single texts are wrapped in a list of one, so that one filter and one way of drawing serve all
  // four kinds. With only a release suggestion known, just the chip 放流建议 is left.
  const kinds = [
    { label: '捕获技巧', tips: fishingTips },
    { label: '适宜钓场', tips: suitableFishingSpots },
    { label: '抽动手法', tips: jerkingTechniques ? [jerkingTechniques] : [] },
    { label: '放流建议', tips: releaseSuggestions ? [releaseSuggestions] : [] },
  ]
  return kinds.filter(({ tips }) => tips.length > 0)
}
