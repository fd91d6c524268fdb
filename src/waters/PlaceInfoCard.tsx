/*
 * Draws the summary card of a place: name with season and tags, today's score, rating, the way
 * there, photos and recent check-ins. The card fills in defaults for what the place lacks and
 * hands the pieces to small components, which render nothing or a short text where data is
 * missing. The only part that follows the running clock is the score, which picks the fishing
 * window to name by the current hour. Tapping the row with distance and address calls onNavigate,
 * so the way there is left to the page.
 */
import { MapPin, Navigation } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { hourOf } from '../base/chinaTime'
import { Avatar } from '../common/controls/Avatar'
import { PillTag, SoftCard } from '../common/controls/cards'
import { Distance } from '../common/controls/Distance'
import { ValueWithUnit } from '../common/controls/ValueWithUnit'
import { formatNumberOrDash } from '../common/format'
import { type HourWindow, isOver, overText, windowText } from '../common/hourWindow'
import { runningTime } from '../common/minuteClock'
import { Thumbnails } from '../media/Thumbnails'
import type { SeasonNotes } from '../shared/season'
import { closedTag } from '../shared/season'
import type { ActiveAngler } from './activeAngler'
import styles from './PlaceInfoCard.module.css'
import { StarRating } from './StarRating'

interface PlaceInfo {
  name: string
  tags?: readonly string[]
  /**
   * `from` gets a warning tag of its own only while the closed tag is absent; once that tag is
   * there, `until` is appended to its text instead, so the two never show together.
   */
  seasons?: SeasonNotes
  /**
   * Undefined means not rated, which differs from 0: only undefined brings up the text for no
   * reviews.
   */
  rating?: number
  /** How many have rated it. */
  reviews?: number
  /** Metres. */
  distance?: number
  address?: string
  anglers?: readonly ActiveAngler[]
  /** How many anglers were there lately, also those without a name here, and the photos that they took. */
  newest?: { peopleCount?: number; picList?: readonly string[] }
}

/** Whether to go there today, and when. */
interface Today {
  label: string
  /** Of 100. */
  score?: number
  /**
   * Must be in order of time, since the first one not yet over is taken as the next.
   */
  windows?: readonly HourWindow[]
}

interface PlaceInfoCardProps {
  place: PlaceInfo
  today?: Today
  onNavigate: () => void
  /** How many photos show here; the viewer has all of them. */
  mostPhotos?: number
}

/** The first card of a water's or a spot's page. */
export const PlaceInfoCard = ({ place, today, onNavigate, mostPhotos }: PlaceInfoCardProps) => {
  // These defaults stand in for undefined only. peopleCount may be missing or lower than the named
  // anglers, so the check-ins get the larger of the two: no count and 4 anglers give 4, while 12
  // and 4 give 12. Without mostPhotos, the slice below keeps all photos.
  const {
    name,
    tags = [],
    seasons = {},
    anglers = [],
    newest: { peopleCount = 0, picList: photos = [] } = {},
  } = place
  return (
    <SoftCard>
      <header className={styles.header}>
        <div className={styles.names}>
          <h2>{name}</h2>
          {seasons.from && !tags.includes(closedTag) && <PillTag warns>{seasons.from}</PillTag>}
          {tags.map(tag => (
            <PillTag key={tag} warns={tag === closedTag}>
              {tag === closedTag ? tag + (seasons.until ?? '') : tag}
            </PillTag>
          ))}
        </div>
        {today?.score !== undefined && <TodaysScore {...today} />}
      </header>
      <RatingRow {...place} />
      <button type="button" className={styles.way} onClick={onNavigate}>
        <span className={styles.where}>
          <span>
            <MapPin /> 距离 <Distance metres={place.distance} />
          </span>
          <span className={styles.address}>{place.address}</span>
        </span>
        <span className={styles.go}>
          <Navigation />
          导航前往
        </span>
      </button>
      <Thumbnails
        photos={photos}
        shown={photos.slice(0, mostPhotos)}
        className={styles.photos}
        label="查看最新图片"
      >
        <span className={styles.newest}>最新</span>
      </Thumbnails>
      {anglers.length > 0 && <CheckIns anglers={anglers} count={Math.max(peopleCount, anglers.length)} />}
    </SoftCard>
  )
}

/**
 * Rendered only when a score is defined, which is what the `!` on it relies on; a score of 0 still
 * shows.
 */
const TodaysScore = observer(({ label, score, windows = [] }: Today) => {
  const hour = hourOf(runningTime())
  const next = windows.find(window => !isOver(window, hour))
  // Needs at least one window: an empty list means that no hours were told, not that they have
  // passed, and then the bold text stays empty.
  const isPast = !next && windows.length > 0
  return (
    <p className={styles.today} data-over={isPast}>
      {label}
      <ValueWithUnit className={styles.score} value={score!.toFixed(0)} unit="分" />
      <b>{next ? windowText(next) : isPast && `好时段${overText}`}</b>
    </p>
  )
})

/**
 * With reviews, their number shows; without, the text for none appears only if the rating is
 * undefined too. A rating of 0 without reviews therefore shows neither.
 */
const RatingRow = ({ rating, reviews = 0 }: PlaceInfo) => (
  <p className={styles.rating}>
    <b>{formatNumberOrDash(rating, 1)}</b>
    <StarRating rating={rating ?? 0} />
    {reviews > 0 ? `(${reviews}条评价)` : rating === undefined && '暂无评价'}
  </p>
)

/** How many anglers are shown with face and name. */
const shown = 3

/**
 * `count` may exceed the anglers listed. With 4 anglers and a count of 5, three faces and names
 * show, then the dots and 等 5人. With 2 and 2 the dots are left out but 等 2人 stays, and a count of
 * 1 leaves only 已打卡.
 */
const CheckIns = ({ anglers, count }: { anglers: readonly ActiveAngler[]; count: number }) => {
  const first = anglers.slice(0, shown)
  return (
    <div className={styles.checkIns}>
      <span className={styles.faces}>
        {first.map(({ id, avatarUrl, nickName }) => (
          <Avatar key={id} className={styles.face} url={avatarUrl} fallback={nickName?.slice(0, 1)} />
        ))}
      </span>
      <span className={styles.checkInNames}>
        {first.map(({ nickName }) => nickName ?? '匿名钓友').join('、')}
        {count > first.length && '...'}
      </span>
      <span className={styles.checkInCount}>{count > 1 && `等 ${count}人`} 已打卡</span>
    </div>
  )
}
