import { type FishDetail, measureText } from '../fishDetail'
import styles from './SpeciesTabs.module.css'

/** What is known of how the species lives; what is not known has no row. */
export function ProfileRows({ fish }: { fish: FishDetail }) {
  const { maximumLength, maximumWeight, optimalTemperature } = fish
  const rows: [label: string, value: string | undefined][] = [
    ['活动水层', fish.activeWaterLayer],
    ['最大体长', maximumLength ? `${measureText(maximumLength)}cm` : undefined],
    ['最大体重', maximumWeight ? `${measureText(maximumWeight)}kg` : undefined],
    ['适宜温度', optimalTemperature && `${optimalTemperature}℃`],
    ['栖息地', fish.habitat],
    ['地理分布', fish.geographicalDistribution],
    ['食性', fish.diet],
    ['繁殖习性', fish.reproductiveHabits],
    ['生长速度', fish.growthRate],
    ['寿命', fish.lifespan],
  ]
  return (
    <dl className={styles.profile}>
      {rows.map(
        ([label, value]) =>
          value && (
            <div key={label}>
              <dt>{label}：</dt>
              <dd>{value}</dd>
            </div>
          ),
      )}
    </dl>
  )
}
