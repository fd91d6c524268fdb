/*
 * Lists what accepting a correction changes, each row with the old value struck out before the new
 * one, and offers to accept or refuse. It keeps no state: the caller gets the choice through
 * `decide` and blocks both buttons with `disabled`. Without changes the buttons remain, under a
 * note that the map will not change by itself.
 */
import { LabelValueRow, SoftCard } from '../../common/controls/cards'
import { WideButton } from '../../common/controls/WideButton'
import { EmbeddedMapView } from '../../map/EmbeddedMapView'
import styles from './CorrectionDecision.module.css'
import type { TicketRecord } from './ticketRecord'

interface Props {
  /**
   * A change with an empty `before` shows the new value alone.
   */
  changes: NonNullable<TicketRecord['changes']>
  disabled: boolean
  decide: (isAccepted: boolean) => void
}

/** Shows the staff what a correction would change, and lets it decide. */
export function CorrectionDecision({ changes, disabled, decide }: Props) {
  // The map has one marker, for the first change that carries a position; without one there is no
  // map.
  const position = changes.find(change => change.position)?.position
  return (
    <SoftCard title="采纳后" className={styles.card}>
      {changes.map(({ name, before, after }) => (
        <LabelValueRow
          key={name}
          label={name}
          value={
            <>
              {before && <s className={styles.before}>{before}</s>} {after}
            </>
          }
        />
      ))}
      {position && (
        <div className={styles.map}>
          <EmbeddedMapView kind="vector" center={position} zoom={16} markers={[{ id: 'new', position }]} />
        </div>
      )}
      {changes.length === 0 && (
        <p className={styles.note}>地图不会自动改动。需要改动时，请先在服务器上改好，再点采纳。</p>
      )}
      <div className={styles.buttons}>
        <WideButton look="outlined" disabled={disabled} onClick={() => decide(false)}>
          不采纳
        </WideButton>
        <WideButton disabled={disabled} onClick={() => decide(true)}>
          采纳
        </WideButton>
      </div>
    </SoftCard>
  )
}
