/*
 * Draws one card for each of four entries and runs the entry's command on a tap. Three entries are
 * commands defined elsewhere with their texts adapted, and the toolbox is put together here around
 * the callback of the parent.
 */
import { ChevronRight, type LucideIcon, Wrench } from 'lucide-react'
import { myCatches } from '../../catches/commands'
import { usePageLife } from '../../common/PageLife'
import { fishEncyclopedia } from '../../fish/commands'
import type { Command } from '../../navigation/command'
import { favourites } from '../../waters/commands'
import styles from './QuickEntries.module.css'

interface Entry {
  title: string
  subtitle: string
  icon: LucideIcon
  /**
   * Must be a hex colour of six digits, since the card appends "24" as the alpha for the icon's
   * background: #8b5cf6 becomes #8b5cf624, about 14% opaque.
   */
  colour: string
  run: Command['run']
}

/** Large cards, two to a row, that lead to what the user comes back for. */
export function QuickEntries({ openToolbox }: { openToolbox: () => void }) {
  const life = usePageLife()
  // What follows a spread wins, so the encyclopedia gets a new title while the first two keep
  // their own. Titles also serve as React keys and have to differ.
  const entries: Entry[] = [
    { ...favourites, subtitle: '常看钓点与文章' },
    { ...myCatches, subtitle: '回看记录与图鉴' },
    { ...fishEncyclopedia, title: '鱼类百科', subtitle: '识鱼与知识查询' },
    { title: '工具箱', subtitle: '实用工具集合', icon: Wrench, colour: '#8b5cf6', run: openToolbox },
  ]
  return (
    <div className={styles.cards}>
      {entries.map(({ title, subtitle, icon: Icon, colour, run }) => (
        <button key={title} type="button" className={styles.card} onClick={() => void run({ life })}>
          <span className={styles.head}>
            <span className={styles.icon} style={{ color: colour, background: `${colour}24` }}>
              <Icon />
            </span>
            <span className={styles.title}>{title}</span>
            <ChevronRight className={styles.forward} />
          </span>
          <span className={styles.subtitle}>{subtitle}</span>
        </button>
      ))}
    </div>
  )
}
