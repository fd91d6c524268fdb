import { ChevronRight, type LucideIcon, Star, Wrench } from 'lucide-react'
import { push } from '../../navigation/stack'
import { favouritesPage } from '../../waters/pages'
import { requireSignIn } from '../requireSignIn'
import styles from './QuickEntries.module.css'

interface Entry {
  title: string
  subtitle: string
  icon: LucideIcon
  colour: string
  open: () => void
}

async function openFavourites() {
  if (await requireSignIn()) void push(favouritesPage)
}

/** Large cards, two to a row, that lead to what the user comes back for. */
export function QuickEntries({ openToolbox }: { openToolbox: () => void }) {
  const entries: Entry[] = [
    { title: '收藏', subtitle: '常看钓点与文章', icon: Star, colour: '#3b82f6', open: openFavourites },
    { title: '工具箱', subtitle: '实用工具集合', icon: Wrench, colour: '#8b5cf6', open: openToolbox },
  ]
  return (
    <div className={styles.cards}>
      {entries.map(({ title, subtitle, icon: Icon, colour, open }) => (
        <button key={title} type="button" className={styles.card} onClick={open}>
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
