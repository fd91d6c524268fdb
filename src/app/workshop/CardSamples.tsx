/*
 * Shows the header bar, the cards and the values with units in the workshop, with fixed contents
 * that try out their harder cases: a title too long for its line, a disabled action, a long
 * address and a value that is missing. The handlers do nothing, since a sample leads nowhere.
 */
import { Fish } from 'lucide-react'
import { InfoChip, LabelValueRow, PillTag, SoftCard, Spaced } from '../../common/controls/cards'
import { HeaderAction, PageHeaderBar } from '../../common/controls/PageHeaderBar'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { pressures, temperatures, waterHeights } from '../../common/units'
import { Sample } from './Sample'
import styles from './Workshop.module.css'

/**
 * Amounts as the unit helpers give them beside hand-written ones; the last has no measured value.
 * The list below uses `value` as its key, so no two entries may show the same one.
 */
const amounts = [
  pressures.amount(102190, 'hpa'),
  temperatures.amount(21.3, 'celsius'),
  { value: '81', unit: '%' },
  { value: '37', unit: '尾' },
  waterHeights.amount(undefined, 'meter'),
]

/**
 * The sizes are the names of style variables: `hero` reads `--size-hero`. The same 4.85 m in each
 * of them lets number and unit be compared, and the night block shows them with and without a
 * mark.
 */
export function CardSamples() {
  return (
    <>
      <Sample name="PageHeaderBar">
        <div className={styles.wide}>
          <PageHeaderBar title="钓点详情" onBack={() => {}} />
          <PageHeaderBar
            title="一个长得放不下的标题会在末尾省略"
            onBack={() => {}}
            actions={<HeaderAction label="保存" onClick={() => {}} />}
          />
          <PageHeaderBar
            title="不可保存"
            showBack={false}
            actions={<HeaderAction label="保存" onClick={() => {}} disabled />}
          />
        </div>
      </Sample>
      <Sample name="SoftCard, LabelValueRow, PillTag, InfoChip">
        <div className={styles.wide}>
          <SoftCard icon={Fish} title="渔获信息" trailing="3 条">
            <Spaced gap={6}>
              <LabelValueRow label="鱼种" value="黑鲷" />
              <LabelValueRow label="钓位" value="厦门市思明区环岛路白城沙滩东侧防波堤外侧第三块礁石" />
              <LabelValueRow label="重量" value="--" />
            </Spaced>
          </SoftCard>
        </div>
        <PillTag>海钓</PillTag>
        <InfoChip label="潮差" explanation="相邻高潮与低潮的水位之差。" />
      </Sample>
      <Sample name="ValueWithUnit">
        {amounts.map(amount => (
          <ValueWithUnit key={amount.value} {...amount} />
        ))}
        {['title', 'figure', 'hero'].map(size => (
          <p key={size} style={{ fontSize: `var(--size-${size})` }}>
            <ValueWithUnit value="4.85" unit="m" />
          </p>
        ))}
        <div className={styles.night}>
          <ValueWithUnit value="11.2" unit="kg" />
          <ValueWithUnit mark="预估" value="0.4" unit="kg" />
        </div>
      </Sample>
    </>
  )
}
