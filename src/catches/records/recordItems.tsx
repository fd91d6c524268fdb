/*
 * Draws a single catch of the user's own, as a row with its measures and place or as a photo tile
 * with its date. Both take the same record and handlers for a tap and for holding, and both mark a
 * catch whose place is hidden from others.
 */
import { type CatchSummary, estimateMark } from '../../caught/catchSummary'
import { SoftCard } from '../../common/controls/cards'
import { onHold } from '../../common/controls/onHold'
import { Photo, PhotoTile } from '../../common/controls/PhotoTile'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { formatDay } from '../../common/days'
import { dash } from '../../common/format'
import { thumbnailUrl200 } from '../../common/imageUrl'
import { PlaceSign } from '../PlaceSign'
import styles from './recordItems.module.css'

interface Props {
  record: CatchSummary
  onOpen: () => void
  onHeld: () => void
}

/** `named` tells the species, for a list of several. */
export function RecordRow({ record, named, onOpen, onHeld }: Props & { named: boolean }) {
  // The sign for a hidden place needs an explicit false. If the server didn't say, none is shown.
  // The button below has no content of its own, so its label carries the species and date for
  // screen readers, even where named is false.
  const { photo = '', fishName = '未知鱼种', address, showLocation } = record
  return (
    <SoftCard className={styles.row}>
      <button
        type="button"
        className={styles.open}
        aria-label={`查看渔获 ${fishName} ${dateOf(record)}`}
        onClick={onOpen}
        {...onHold(onHeld)}
      />
      <span className={styles.photo}>
        <Photo address={thumbnailUrl200(photo)} />
      </span>
      <span className={styles.lines}>
        <span className={styles.first}>
          {named && <strong>{fishName}</strong>}
          <Measures record={record} />
        </span>
        <span className={styles.address}>
          {showLocation === false && <PlaceSign isShown={false} />}
          {address ?? dash}
        </span>
        <time>{dateOf(record)}</time>
      </span>
    </SoftCard>
  )
}

function Measures({ record }: { record: CatchSummary }) {
  const { weight, isWeightEstimated, length, isLengthEstimated } = record
  // One known measure is enough for the normal style. A catch of 1.2 kg without a length shows its
  // weight beside "长度未知", and only with both missing does the line turn faint. Zeros from the
  // server have become undefined when the summary was read.
  const isMeasured = weight !== undefined || length !== undefined
  return (
    <span className={isMeasured ? styles.measures : styles.faint}>
      {weight === undefined ? (
        '重量未知'
      ) : (
        <ValueWithUnit mark={estimateMark(isWeightEstimated)} value={weight} unit="kg" />
      )}
      {' · '}
      {length === undefined ? (
        '长度未知'
      ) : (
        <ValueWithUnit mark={estimateMark(isLengthEstimated)} value={length} unit="cm" />
      )}
    </span>
  )
}

/**
 * The caption has room for the date and the sign only, so species and address are not visible
 * here. The species is still in the label, which simply ends early if the name is missing.
 */
export const RecordTile = ({ record, onOpen, onHeld }: Props) => (
  <PhotoTile
    address={record.photo ?? ''}
    label={`查看渔获 ${record.fishName ?? ''}`}
    caption={
      <>
        {record.showLocation === false && <PlaceSign isShown={false} />} {dateOf(record)}
      </>
    }
    onClick={onOpen}
    onHeld={onHeld}
  />
)

/**
 * Gives the day of the catch without its time, or a dash if that is unknown. The time of
 * publishing is not used in its place.
 */
const dateOf = ({ fishTime }: CatchSummary) => (fishTime ? formatDay(fishTime, 'yyyy/MM/dd') : dash)
