/*
 * Draws one draft of the quick record as an exchange: the user's photo on top, the answer below
 * it. Until the draft is named or finished, the answer is the view of a photo on its way; after
 * that it is a card with fish, place, time, measures and note. Nothing is changed here directly:
 * taps on fish, measures and note open the model's editor, while place, saving and cancelling go
 * to the model. The components are drawn again from the draft they are given.
 */
import { Ban, CircleCheck, MapPin, Ruler, Sparkles, Weight } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useRef } from 'react'
import { Avatar } from '../../common/controls/Avatar'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { WideButton } from '../../common/controls/WideButton'
import { formatDay } from '../../common/days'
import { absoluteImageUrl } from '../../common/imageUrl'
import { WarningNote } from '../../fish/WarningNote'
import { coordinatesText } from '../../location/placeNames'
import { PictureTile } from '../../media/PictureTile'
import { openImageViewer } from '../../media/pages'
import { session } from '../../store/session'
import { type CatchDraft, isWaiting } from '../drafts/catchDraft'
import { isFinished } from '../drafts/catchDrafts'
import { isEstimate, type Measure, measures, measureText } from '../drafts/MeasureSheet'
import { ProtectedNote } from '../ProtectedNote'
import type { CardEditor } from './CardEditor'
import { PhotoOnItsWay } from './PhotoOnItsWay'
import styles from './QuickCatchCard.module.css'
import type { QuickCatchRecordModel } from './QuickCatchRecordModel'

interface Props {
  draft: CatchDraft
  model: QuickCatchRecordModel
}

/** What the user has handed over, and what the server says to it. */
export const QuickCatchCard = observer(({ draft, model }: Props) => {
  // Null until the article is mounted, hence the optional chaining in the effect, which runs after
  // mounting.
  const own = useRef<HTMLElement>(null)
  const { card } = draft
  // Only the first photo is shown; the default keeps this a string when the list is empty.
  const [photo = ''] = draft.photos
  // Compared while rendering, so that the observer notices a new firstNew. The effect then depends
  // on a boolean and not on the draft: of three photos added together only the first one's card
  // scrolls, and later changes to that draft do not scroll again.
  const isFirstNew = model.firstNew === draft.id
  useEffect(() => {
    if (isFirstNew) own.current?.scrollIntoView({ block: 'start', behavior: 'smooth' })
  }, [isFirstNew])
  // A draft can finish without being named, for example when it is cancelled early. It goes to
  // Result all the same, because the veil there tells how it ended.
  return (
    <article ref={own} className={styles.exchange}>
      <div className={styles.question}>
        <span className={styles.photo}>
          <PictureTile picture={photo} onClick={() => openImageViewer([photo])} />
        </span>
        <Avatar className={styles.avatar} url={absoluteImageUrl(session.user?.avatarUrl)} />
      </div>
      <div className={styles.answer}>
        <Avatar
          className={styles.avatar}
          url={absoluteImageUrl(card?.systemAvatar)}
          fallback={<Sparkles />}
        />
        {card?.isNamed || isFinished(draft) ? (
          <Result draft={draft} model={model} />
        ) : (
          <PhotoOnItsWay draft={draft} model={model} />
        )}
      </div>
    </article>
  )
})

/**
 * Fish may be missing even here, so the name falls back to a prompt that opens the same sheet. A
 * waiting draft keeps its cancel button but has a text in place of the save button; a finished one
 * has neither.
 */
const Result = observer(({ draft, model }: Props) => {
  const { editor } = model
  const { place, showLocation, fish, fishTime, end, why, card } = draft
  // The address wins, and coordinates stand in only where it is null or undefined. Without a place
  // this is undefined too, and the button asks for one.
  const placeName = place && (place.address ?? coordinatesText(place.position))
  // Inert takes clicks and focus from everything inside, so a finished draft cannot be edited
  // though its buttons are still drawn. The veil shows the reason for any end but 'published', or
  // a plain word for cancelled if there is none.
  return (
    <div className={styles.card} inert={isFinished(draft)}>
      <div className={styles.head}>
        <span className={styles.smallPhoto}>
          <PictureTile
            picture={draft.photos[0] ?? ''}
            label="选择鱼种"
            onClick={() => editor.open(draft, 'fish')}
          />
        </span>
        <div className={styles.texts}>
          <button type="button" className={styles.name} onClick={() => editor.open(draft, 'fish')}>
            {fish?.fishName ?? '选择鱼种'}
          </button>
          <button type="button" className={styles.place} onClick={() => model.choosePlace(draft)}>
            <MapPin />
            <span>{placeName ?? '请选择位置'}</span>
            {place && <b>{showLocation ? '位置公开' : '位置隐藏'}</b>}
          </button>
          {fishTime && (
            <time className={styles.time}>{formatDay(new Date(fishTime), 'yyyy-MM-dd HH:mm')}</time>
          )}
        </div>
      </div>
      {card?.warning && <WarningNote>{card.warning}</WarningNote>}
      {fish && <ProtectedNote fish={fish} />}
      <MeasureRow icon={<Ruler />} measure="fishLength" draft={draft} editor={editor} />
      <MeasureRow icon={<Weight />} measure="fishWeight" draft={draft} editor={editor} />
      <button type="button" className={styles.note} onClick={() => editor.open(draft, 'note')}>
        {draft.content || <span className={styles.hint}>补充说明（选填）</span>}
      </button>
      {!isFinished(draft) && (
        <div className={styles.actions}>
          <WideButton look="outlined" onClick={() => model.cancel(draft)}>
            取消
          </WideButton>
          {isWaiting(draft) ? (
            <p className={styles.waiting}>等待自动入护</p>
          ) : (
            <WideButton onClick={() => model.save(draft)}>入护</WideButton>
          )}
        </div>
      )}
      {isFinished(draft) && (
        <div className={styles.veil}>
          {end === 'published' ? <CircleCheck /> : <Ban />}
          {end === 'published' ? '已完成' : (why ?? '已取消')}
        </div>
      )}
    </div>
  )
})

interface MeasureProps {
  icon: ReactNode
  /**
   * Used twice: as the key for title and unit in measures, and as the name of the sheet that the
   * editor opens.
   */
  measure: Measure
  draft: CatchDraft
  editor: CardEditor
}

/**
 * Not an observer, so what it reads of the draft is not tracked here; it is drawn again along with
 * Result.
 */
const MeasureRow = ({ icon, measure, draft, editor }: MeasureProps) => (
  <button type="button" className={styles.measure} onClick={() => editor.open(draft, measure)}>
    {icon}
    {measures[measure].title}
    {isEstimate(draft, measure) && <span className={styles.estimate}>预估</span>}
    <ValueWithUnit
      className={styles.figure}
      value={measureText(draft, measure)}
      unit={measures[measure].unit}
    />
  </button>
)
