/*
 * Supplies the rows, chips and titled groups of the fact cards, and the wording of hour windows.
 * The wording drops a zero only where one digit and a colon follow, so "00:30" becomes "0:30"
 * while "10:00" stays.
 */
import type { ReactNode } from 'react'
import { LabelValueRow, PillTag, Spaced } from '../../common/controls/cards'
import { type HourWindow, isOver, overText, windowText } from '../../common/hourWindow'
import { closedTag } from '../../shared/season'
import styles from './factRows.module.css'

/** What the blocks of the general page consist of. */
export const Rows = ({ rows }: { rows: [label: string, value: ReactNode][] }) => (
  <Spaced gap={8}>
    {rows.map(([label, value]) => (
      <LabelValueRow key={label} label={label} value={value} />
    ))}
  </Spaced>
)

/**
 * Each text is its own key, so the texts of one list must differ. A chip warns when its text is
 * exactly the closed tag.
 */
export const Chips = ({ texts }: { texts: string[] }) => (
  <div className={styles.chips}>
    {texts.map(each => (
      <PillTag key={each} warns={each === closedTag}>
        {each}
      </PillTag>
    ))}
  </div>
)

export const Group = ({ title, children }: { title: string; children: ReactNode }) => (
  <Spaced gap={6}>
    <h3 className={styles.subtitle}>{title}</h3>
    {children}
  </Spaced>
)

/** "5:00-7:30"; those that are over by this hour say so. */
export const plainHours = (window: HourWindow, hour: number) =>
  windowText(window).replace(/\b0(?=\d:)/g, '') + (isOver(window, hour) ? ` ${overText}` : '')
