import { Ban, CircleCheck, EyeOff, MapPin, Ruler, Sparkles, Weight } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useRef } from 'react'
import { weightText } from '../../caught/catchSummary'
import { Avatar } from '../../common/controls/Avatar'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { WideButton } from '../../common/controls/WideButton'
import { formatDay } from '../../common/days'
import { dash } from '../../common/format'
import { absoluteImageUrl } from '../../common/imageUrl'
import { PictureTile } from '../../media/PictureTile'
import { openImageViewer } from '../../media/pages'
import { session } from '../../store/session'
import { ProtectedNote } from '../ProtectedNote'
import { PhotoOnItsWay } from './PhotoOnItsWay'
import styles from './QuickCatchCard.module.css'
import type { QuickCatchRecordModel } from './QuickCatchRecordModel'
import { isFinished, isPending, isReady, isSaved, placeNameOf, type QuickCatch, weightOf } from './quickCatch'

interface Props {
  card: QuickCatch
  model: QuickCatchRecordModel
}

/** What the user has handed over, and what the server says to it. */
export const QuickCatchCard = observer(({ card, model }: Props) => {
  const own = useRef<HTMLElement>(null)
  const isFirstNew = model.firstNew === card.hash
  useEffect(() => {
    if (isFirstNew) own.current?.scrollIntoView({ block: 'start', behavior: 'smooth' })
  }, [isFirstNew])
  return (
    <article ref={own} className={styles.exchange}>
      <div className={styles.question}>
        <span className={styles.photo}>
          <PictureTile picture={card.localImg} onClick={() => openImageViewer([card.localImg])} />
        </span>
        <Avatar className={styles.avatar} url={absoluteImageUrl(session.user?.avatarUrl)} />
      </div>
      <div className={styles.answer}>
        <Avatar className={styles.avatar} url={absoluteImageUrl(card.systemAvatar)} fallback={<Sparkles />} />
        {isPending(card) ? <PhotoOnItsWay card={card} model={model} /> : <Result card={card} model={model} />}
      </div>
    </article>
  )
})

const Result = observer(({ card, model }: Props) => {
  const { editor } = model
  const [place, weight] = [placeNameOf(card), weightOf(card)]
  return (
    <div className={styles.card} inert={isFinished(card)}>
      <div className={styles.head}>
        <span className={styles.smallPhoto}>
          <PictureTile picture={card.localImg} label="选择鱼种" onClick={() => editor.open(card, 'fish')} />
        </span>
        <div className={styles.texts}>
          <button type="button" className={styles.name} onClick={() => editor.open(card, 'fish')}>
            {card.fishName ?? '选择鱼种'}
          </button>
          <button type="button" className={styles.place} onClick={() => editor.choosePlace(card)}>
            {place && card.addressOpen !== 1 ? <EyeOff aria-label="别人看不到" /> : <MapPin />}
            {place ?? '请选择位置'}
          </button>
          {card.fishTime && (
            <time className={styles.time}>
              {formatDay(new Date(card.fishTime * 1000), 'yyyy-MM-dd HH:mm')}
            </time>
          )}
        </div>
      </div>
      <ProtectedNote fish={card} />
      <Measure
        icon={<Ruler />}
        title="长度"
        unit="厘米"
        isEstimate={card.fishLengthEs}
        value={card.fishLength?.toFixed(0)}
        onClick={() => editor.open(card, 'length')}
      />
      <Measure
        icon={<Weight />}
        title="重量"
        unit="公斤"
        isEstimate={card.fishWeightEs}
        value={weight ? weightText(weight) : undefined}
        onClick={() => editor.open(card, 'weight')}
      />
      <button type="button" className={styles.note} onClick={() => editor.open(card, 'note')}>
        {card.content ?? <span className={styles.hint}>补充说明（选填）</span>}
      </button>
      {isReady(card) && (
        <div className={styles.actions}>
          <WideButton look="outlined" onClick={() => model.cancel(card)}>
            取消
          </WideButton>
          <WideButton onClick={() => model.save(card)}>入护</WideButton>
        </div>
      )}
      {isFinished(card) && (
        <div className={styles.veil}>
          {isSaved(card) ? <CircleCheck /> : <Ban />}
          {isSaved(card) ? '已完成' : '已取消'}
        </div>
      )}
    </div>
  )
})

interface MeasureProps {
  icon: ReactNode
  title: string
  unit: string
  value?: string
  isEstimate: boolean
  onClick: () => void
}

const Measure = ({ icon, title, unit, value, isEstimate, onClick }: MeasureProps) => (
  <button type="button" className={styles.measure} onClick={onClick}>
    {icon}
    {title}
    {value && isEstimate && <span className={styles.estimate}>预估</span>}
    <ValueWithUnit className={styles.figure} value={value ?? dash} unit={unit} />
  </button>
)
