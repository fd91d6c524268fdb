/*
 * Lists the gear advice for the chosen method as rows of icon, label and text. Rows without a text
 * are left out, and without rows there is no card.
 */
import { Fish, FishingHook, FishingRod, type LucideIcon, MapPin, Spline, Worm } from 'lucide-react'
import { SoftCard } from '../../common/controls/cards'
import type { GearAdvice as Advice, FishingMethod } from './fishIndexData'
import styles from './GearAdvice.module.css'

type Row = [label: string, value: string | undefined, icon: LucideIcon]

function rowsOf(method: FishingMethod, { taidiao, lure }: Advice): Row[] {
  // Each method reads only its own part of the advice, so an advice with just a lure part gives no
  // rows for 't'.
  switch (method) {
    case 't':
      return [
        ['饵料类型', taidiao?.baitType, Worm],
        ['线组配置', taidiao?.lineGroup, Spline],
        ['钩型选择', taidiao?.hookSelection, FishingHook],
        ['目标鱼种', taidiao?.targetFish, Fish],
      ]
    case 'l':
      return [
        ['饵料推荐', lure?.lureRecommendation, Fish],
        ['线组配置', lure?.lineSelection, Spline],
        ['钓点建议', lure?.spot, MapPin],
        ['竿轮搭配', lure?.rodReel, FishingRod],
      ]
    // No rows means that the card is absent for this method, whatever the advice holds.
    case 'h':
      return []
  }
}

export function GearAdvice({ method, advice }: { method: FishingMethod; advice?: Advice }) {
  // A missing advice becomes an empty object, so its values are undefined and drop out here. Empty
  // texts drop out, too.
  const rows = rowsOf(method, advice ?? {}).filter(([, value]) => value)
  if (rows.length === 0) return null
  return (
    <SoftCard title="装备建议">
      {rows.map(([label, value, Icon]) => (
        <div key={label} className={styles.row}>
          <span className={styles.icon}>
            <Icon />
          </span>
          <div>
            <h3>{label}</h3>
            <p>{value}</p>
          </div>
        </div>
      ))}
    </SoftCard>
  )
}
