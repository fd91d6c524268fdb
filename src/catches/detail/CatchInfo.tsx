/*
 * Draws the card with the angler's words, the notes on who can read them, the awards, and the
 * place beside the time. The place is a button into a map app only where both a name and a
 * position are known.
 */
import { ChevronRight } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { timeAgo } from '../../caught/catchTime'
import { SoftCard } from '../../common/controls/cards'
import { navigateWithMapApp } from '../../location/navigateWithMapApp'
import { PlaceSign } from '../PlaceSign'
import { AwardBanner } from './AwardBanner'
import styles from './CatchInfo.module.css'
import { awardTexts, type CatchDetail, placeText } from './catchDetail'

interface Props {
  /**
   * Already has the author's latest edit in it, so the texts alone can't tell that others may
   * still see the old ones.
   */
  shown: CatchDetail
  /** What its author has changed last may not have gone out. */
  isUnsent: boolean
}

export const CatchInfo = observer(({ shown, isUnsent }: Props) => (
  <SoftCard className={styles.info}>
    {isUnsent && (
      <p className={styles.private}>修改可能还没有发出，别人看到的可能仍是原来的内容。有网络时自动发布。</p>
    )}
    {shown.content && <p className={styles.words}>{shown.content}</p>}
    {shown.isPrivate && (
      <p className={styles.private}>
        仅自己可见{shown.withheldFor && `：管理员因“${shown.withheldFor}”不再公开这条渔获`}
      </p>
    )}
    <AwardBanner lines={awardTexts(shown)} />
    <div className={styles.line}>
      <Place shown={shown} />
      {shown.createTime && <time>{timeAgo(shown.createTime)}</time>}
    </div>
  </SoftCard>
))

/** Leads there, unless the angler keeps the place to himself. */
function Place({ shown }: { shown: CatchDetail }) {
  const { position } = shown
  const name = placeText(shown)
  // The name labels the button and goes to the map app too, so a position without a name shows
  // nothing.
  if (!name) return null
  // Others read the city alone, to which no sign belongs.
  const isShown = position && shown.showLocation && !shown.isPrivate
  const label = (
    <>
      <PlaceSign isShown={isShown} />
      <span>{name}</span>
    </>
  )
  // Without a position there is nowhere to lead, so the name stands as plain text, for instance
  // when only the city is known.
  if (!position) return <span className={styles.place}>{label}</span>
  return (
    <button type="button" className={styles.place} onClick={() => navigateWithMapApp(name, position)}>
      {label}
      <ChevronRight />
    </button>
  )
}
