/*
 * Shows the marker kinds to choose from, first a strip of the usual ones and then a grid for each
 * group. A tap closes the page with the key of that kind, which is the result that the opener
 * waits for. The page itself changes nothing: the look it receives only decides which pin is
 * marked as chosen and which colour the grids use.
 */
import { CircleCheck } from 'lucide-react'
import { Fragment } from 'react'
import { SectionHeading } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { usePageLife } from '../../common/PageLife'
import styles from './MarkerKindPage.module.css'
import { MarkerPinView } from './MarkerPinView'
import { kindGroups, type MarkerKind, markerKinds } from './markerKind'
import { type MarkerStyle, newMarkerStyle } from './markerStyle'

/** What a marker can stand for, as pins: the usual ones in their own colours, all in the marker's colour. */
export function MarkerKindPage({ look }: { look: MarkerStyle }) {
  // Call this through an arrow function in map, since map would otherwise pass the index as the
  // colour. A kind of the strip may stand in its group's grid as well; both are then marked,
  // because the comparison is by kind key.
  const choice = (kind: MarkerKind, colour?: string) => (
    <Choice key={kind.key} style={newMarkerStyle(kind, colour)} chosen={kind.key === look.kind.key} />
  )
  return (
    <Page title="选择标签图标">
      <SectionHeading title="固定参考图标" />
      <div className={styles.strip}>{markerKinds.filter(kind => kind.inStrip).map(kind => choice(kind))}</div>
      {kindGroups.map(group => (
        <Fragment key={group}>
          <SectionHeading title={group} />
          <div className={styles.grid}>
            {markerKinds.filter(kind => kind.group === group).map(kind => choice(kind, look.fillColor))}
          </div>
        </Fragment>
      ))}
    </Page>
  )
}

/**
 * Closes with the key alone, not with the style drawn here: that style is made anew for the kind
 * and lacks the size, label and other settings of the marker's present look.
 */
function Choice({ style, chosen }: { style: MarkerStyle; chosen: boolean }) {
  const life = usePageLife()
  const { key, name } = style.kind
  return (
    <button type="button" className={styles.choice} aria-pressed={chosen} onClick={() => life.close(key)}>
      <MarkerPinView style={style} />
      {name}
      {chosen && <CircleCheck />}
    </button>
  )
}
