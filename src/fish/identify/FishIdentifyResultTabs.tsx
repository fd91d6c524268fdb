/*
 * Holds the bodies of the three tabs on the result page, collected in one table at the end under
 * the keys of the tabs. All of them draw from the species detail alone and keep no state. Labelled
 * values pass through one filter that removes the unknown ones, so sections can list everything
 * they might show and leave out the gaps. The bait tab differs in that a protected species gets a
 * notice instead of advice.
 */
import type { ComponentType, ReactNode } from 'react'
import { SoftCard } from '../../common/controls/cards'
import { EmptyView } from '../../common/loading/loadStateViews'
import {
  classificationOf,
  type FishDetail,
  type FishingMethodTip,
  isProtected,
  measureText,
} from '../fishDetail'
import type { ResultTab } from './FishIdentifyResultModel'
import styles from './FishIdentifyResultTabs.module.css'

interface Props {
  fish: FishDetail
}

/**
 * Values may be undefined here, so that callers can pass optional fields straight in.
 */
type Pairs = [label: string, value: string | undefined][]
/**
 * Removes undefined and empty strings. The type guard tells the compiler that the remaining values
 * are texts, which spares the callers a second check.
 */
const known = (pairs: Pairs) => pairs.filter((pair): pair is [string, string] => Boolean(pair[1]))

const Section = ({
  title,
  subtitle,
  children,
}: {
  title: string
  subtitle?: string
  children: ReactNode
}) => (
  <SoftCard title={title}>
    {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
    {children}
  </SoftCard>
)

/**
 * Draws no card at all for a missing or empty text, so callers need no condition of their own.
 */
const TextSection = ({ title, text }: { title: string; text?: string }) =>
  text ? (
    <Section title={title}>
      <p className={styles.text}>{text}</p>
    </Section>
  ) : null

function Properties({ fish }: Props) {
  // Known parts are parted by a blank line. If none is known the result is '', and TextSection
  // then leaves the section out.
  const life = [fish.growthRate, fish.lifespan, fish.reproductiveHabits].filter(Boolean).join('\n\n')
  return (
    <>
      <Section title="基础资料" subtitle="图鉴属性与生境信息">
        <Identity fish={fish} />
        <KeyParameters fish={fish} />
      </Section>
      <TextSection title="栖息环境" text={fish.habitat} />
      <TextSection title="地理分布" text={fish.geographicalDistribution} />
      <TextSection title="食性" text={fish.diet} />
      <TextSection title="生长与寿命" text={life} />
      <TextSection title="相似鱼种" text={fish.similarSpecies} />
    </>
  )
}

function Identity({ fish }: Props) {
  // Empty lists join to '', which the filter takes for unknown, so neither 别名 nor 分类 appears
  // without content.
  const rows = known([
    ['学名', fish.scientificName],
    ['别名', fish.localCommonNames.join('、')],
    ['分类', classificationOf(fish).join(' / ')],
  ])
  return (
    <dl className={styles.identity}>
      {rows.map(([label, value]) => (
        <div key={label}>
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}

/** A long value, or one of several parts, takes a row of its own. */
const isWide = (value: string) => value.length >= 12 || /[、/（(\n]/.test(value)

function KeyParameters({ fish }: Props) {
  const { maximumLength, maximumWeight } = fish
  // Night activity needs three cases: undefined stays unknown, while false has to become 否, or the
  // filter would drop a real answer. Length and weight of 0 count as unknown.
  const parameters = known([
    ['活跃水层', fish.activeWaterLayer],
    ['盐度环境', fish.salinity],
    ['适温范围', fish.optimalTemperature && `${fish.optimalTemperature}℃`],
    ['保护动物', fish.protectedAnimal],
    ['最大体长', maximumLength ? `${measureText(maximumLength)} cm` : undefined],
    ['最大体重', maximumWeight ? `${measureText(maximumWeight)} kg` : undefined],
    ['夜间活跃', fish.nightActive === undefined ? undefined : fish.nightActive ? '是' : '否'],
  ])
  // Keeps the heading 关键参数 from standing over nothing.
  if (parameters.length === 0) return null
  // Width depends on the finished text: "18~28℃" has 6 characters and shares a row, while "淡水、咸水"
  // is wide despite its 5, because of the separator.
  return (
    <>
      <h3 className={styles.heading}>关键参数</h3>
      <dl className={styles.parameters}>
        {parameters.map(([label, value]) => (
          <div key={label} className={isWide(value) ? styles.wide : ''}>
            <dt>{label}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    </>
  )
}

/**
 * Labels serve as keys, so they must be unique within one call. The result is a bare list of
 * paragraphs, for use inside a section that is already there.
 */
const PairRows = ({ pairs }: { pairs: Pairs }) =>
  known(pairs).map(([label, value]) => (
    <p key={label} className={styles.pair}>
      <b>{label}：</b>
      {value}
    </p>
  ))

function Tips({ fish: { fishingRelated: advice } }: Props) {
  const period = advice?.bestFishingPeriod
  // Missing advice and an empty list of methods come to the same: no section for them.
  const methods = advice?.methods ?? []
  // A period can be present with every field empty, so its content is checked and not just its
  // presence. Boolean turns the final length into a true or false, since React would otherwise
  // print a 0.
  const hasPeriod =
    period && Boolean(period.season || period.time || period.venues.length || period.weather.length)
  // When advice is missing, the optional chaining skips the join as well and gives undefined; an
  // empty list joins to ''. Both drop out of the rows. Methods without a name fall back to their
  // position as key.
  return (
    <>
      <Section title="垂钓要点" subtitle="结合图鉴资料整理出的基础参考">
        <PairRows
          pairs={[
            ['作钓技巧', advice?.fishingTips.join('；')],
            ['提竿建议', advice?.jerkingTechniques],
            ['放流建议', advice?.releaseSuggestions],
          ]}
        />
      </Section>
      {hasPeriod && (
        <Section title="最佳出钓时机">
          <PairRows
            pairs={[
              ['适宜季节', period.season],
              ['推荐时间', period.time],
              ['适宜钓场', period.venues.join('、')],
            ]}
          />
          <div className={styles.chips}>
            {period.weather.map(([weather, advice]) => (
              <span key={weather}>
                {weather}：{advice}
              </span>
            ))}
          </div>
        </Section>
      )}
      {methods.length > 0 && (
        <Section title="推荐钓法">
          {methods.map((tip, i) => (
            <Method key={tip.methodName ?? i} tip={tip} />
          ))}
        </Section>
      )}
    </>
  )
}

/**
 * The default name steps in only when the method has none. A tip may also come without any
 * details, and then just its heading is drawn.
 */
const Method = ({ tip: { methodName = '推荐钓法', method } }: { tip: FishingMethodTip }) => (
  <div className={styles.method}>
    <h3>{methodName}</h3>
    {method?.keyPoints && <p>{method.keyPoints}</p>}
    {method?.gear.map(([part, advice]) => (
      <p key={part}>
        <b>{part}：</b>
        {advice}
      </p>
    ))}
  </div>
)

function Baits({ fish }: Props) {
  const baits = fish.fishingRelated?.baitSelection ?? []
  // Comes before everything else, so baits of a protected species stay hidden even when the detail
  // lists some.
  if (isProtected(fish)) return <EmptyView text="保护鱼类，请勿垂钓" />
  // The baits appear twice, as chips and as one text to read. Without any, the chips give way to a
  // sentence, and the second section disappears because its text is empty.
  return (
    <>
      <Section title="优势饵料" subtitle="识别结果匹配到的常见用饵建议">
        {baits.length > 0 ? (
          <div className={styles.chips}>
            {baits.map(bait => (
              <span key={bait}>{bait}</span>
            ))}
          </div>
        ) : (
          <p className={styles.text}>当前鱼种暂无明确饵料资料</p>
        )}
      </Section>
      <TextSection title="食性参考" text={fish.diet} />
      <TextSection title="用饵建议" text={baits.join('、')} />
    </>
  )
}

/**
 * Typed by ResultTab, so a tab without a body does not compile, and the page can look one up
 * without a fallback.
 */
export const resultTabBodies: Record<ResultTab, ComponentType<Props>> = {
  property: Properties,
  tips: Tips,
  bait: Baits,
}
