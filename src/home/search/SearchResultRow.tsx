/*
 * Draws one line of the search, the same for places from the server and for the user's own
 * markers, as both come as a MapSearchResult. The badge text is settled first and then picks the
 * accent colour, which reaches the style sheet as a CSS variable.
 */
import { observer } from 'mobx-react-lite'
import type { CSSProperties } from 'react'
import { Distance } from '../../common/controls/Distance'
import { PictureOr } from '../../common/controls/PictureOr'
import { currentLocation } from '../../location/currentLocation'
import { tick } from '../../platform/haptics'
import { placePicture } from '../../waters/placePictures'
import styles from './SearchResultRow.module.css'
import { type MapSearchResult, searchResultPicture, searchTypeLabel } from './searchResult'

/**
 * Keyed by the Chinese text on the badge, so a label changed elsewhere loses its colour here and
 * falls back to the blue that 野钓 has.
 */
const badgeColours: Record<string, string> = {
  周边: '#f5f5f5',
  野钓: '#e3f2fd',
  钓场: '#fff3e0',
  潮汐: '#e0f7fa',
  渔具店: '#f3e5f5',
  标记: '#e8f5e9',
}

interface SearchResultRowProps {
  result: MapSearchResult
  onPick: () => void
}

/**
 * The distance needs both a measured value and an exact position of the user at this moment; 0
 * metres counts as a value and is shown.
 */
export const SearchResultRow = observer(({ result, onPick }: SearchResultRowProps) => {
  // An empty typeName must fall through to the label of the place type, hence || and not ??.
  const badge = result.typeName || searchTypeLabel(result)
  // The cast is needed because CSSProperties has no custom properties.
  const accent = { '--accent-line': badgeColours[badge] ?? '#e3f2fd' } as CSSProperties
  return (
    <button
      type="button"
      className={styles.row}
      style={accent}
      onClick={() => {
        tick()
        onPick()
      }}
    >
      <PictureOr
        className={styles.picture}
        address={searchResultPicture(result)}
        fallback={<img className={styles.picture} src={placePicture('')} alt="" />}
      />
      <span className={styles.text}>
        <span className={styles.name}>{result.name}</span>
        <span className={styles.line}>
          <span className={styles.badge}>{badge}</span>
          {result.distance !== undefined && currentLocation.exactPosition && (
            <span className={styles.distance}>
              <Distance metres={result.distance} />
            </span>
          )}
          <span className={styles.address}>{result.address}</span>
        </span>
      </span>
    </button>
  )
})
