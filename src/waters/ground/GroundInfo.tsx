/*
 * Shows the details of a fishing ground as rows with labels, and its rules as a card of their own.
 * GroundInfo takes the loaded ground apart and leaves it to Row to drop whatever is missing.
 * Calling and claiming are passed in from the page, so nothing here changes any state.
 */
import { Info, ScrollText } from 'lucide-react'
import type { ReactNode } from 'react'
import { PillTag, SoftCard } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { pushRoute } from '../../navigation/stack'
import { RichText } from '../../web/RichText'
import type { FishingGround } from './fishingGround'
import { GroundStars } from './GroundHeader'
import styles from './GroundInfo.module.css'

interface Props {
  ground: FishingGround
  /**
   * Given apart from the ground, whose own name may be missing.
   */
  name: string
  onCall: () => void
  onClaim: () => void
}

/** What is known of the ground, and whether its owner has confirmed it. */
export function GroundInfo({ ground, name, onCall, onClaim }: Props) {
  // Row judges by its children: a missing address or an empty phone number is falsy and leaves no
  // row, and an empty list of tags gives false to the same effect. Distance and rating are passed
  // as elements, which are truthy even when they have no value to show, so those two rows always
  // stay. The hint to ask the owner depends on the phone number, as without one there is nobody to
  // call.
  const { claimed, address, distance, openTime, costPrice, waterDepth, tags, phone } = ground
  return (
    <>
      {!claimed && <Unclaimed onClaim={onClaim} />}
      <SoftCard className={styles.rows}>
        <Row label="钓场名称">{name}</Row>
        <Row label="地址">{address}</Row>
        <Row label="距离">
          <Distance metres={distance} />
        </Row>
        <Row label="综合评分">
          <GroundStars ground={ground} />
        </Row>
        <Row label="营业时间">{openTime}</Row>
        <Row label="收费标准">{costPrice}</Row>
        <Row label="水深">{waterDepth}</Row>
        <Row label="特色标签">
          {tags.length > 0 && (
            <span className={styles.tags}>
              {tags.map(tag => (
                <PillTag key={tag}>{tag}</PillTag>
              ))}
            </span>
          )}
        </Row>
        <Row label="联系电话">
          {phone && (
            <button type="button" className={styles.phone} onClick={onCall}>
              {phone}
            </button>
          )}
        </Row>
      </SoftCard>
      {phone && (
        <p className={styles.hint}>
          <Info />
          具体票价、放鱼信息请联系塘主咨询，以实际情况为准。
        </p>
      )}
    </>
  )
}

/** Without a value there is no row. */
const Row = ({ label, children }: { label: string; children?: ReactNode }) =>
  children ? (
    <div className={styles.row}>
      <span>{label}</span>
      <span>{children}</span>
    </div>
  ) : null

/**
 * Shown whenever claimed is false, which is also what the reader gives when the answer says
 * nothing about it.
 */
const Unclaimed = ({ onClaim }: Pick<Props, 'onClaim'>) => (
  <section className={styles.unclaimed}>
    <Info />
    <div>
      <h3>该钓场暂未与平台合作</h3>
      <p>以下信息由钓友贡献，暂无官方验证。如您是塘主，欢迎认领钓场并通过合作。</p>
      <button type="button" onClick={onClaim}>
        认领钓场
      </button>
    </div>
  </section>
)

/**
 * The rule may contain formatting, so it goes through RichText, whose paths open as pages within
 * the app. A missing and an empty rule both give the fallback text.
 */
export const GroundRules = ({ rule }: { rule?: string }) => (
  <SoftCard icon={ScrollText} title="规则说明">
    {rule ? <RichText html={rule} onPath={pushRoute} /> : '暂无规则说明'}
  </SoftCard>
)
