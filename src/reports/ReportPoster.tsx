/*
 * Lays out a report as a poster: place and day on top, the advice in sections with icons, and
 * below them the day's score beside a QR code. Data only flows downwards from the report, and
 * nothing here loads or changes it. Parts that are missing are left out, except for the score,
 * which becomes a dash.
 */
import { Clock4, Fish, FishingRod, type LucideIcon, MapPin, Target, TriangleAlert, Worm } from 'lucide-react'
import { QRCodeSVG } from 'qrcode.react'
import type { ReactNode } from 'react'
import { formatDay, isSameDay } from '../common/days'
import { dash } from '../common/format'
import { trueNow } from '../net/serverClock'
import { type AnalysisReport, type FishingAdviceData, sharedAddress } from './analysisReport'
import styles from './ReportPoster.module.css'

/**
 * The report as a picture to share. Its texts have sizes of their own, whatever the user reads with, and its
 * signs are drawn, since not every phone's font has them all.
 */
export function ReportPoster({ report }: { report: AnalysisReport }) {
  const { address, cityName, date, fishTypes, dayIndex, advice } = report
  // May be missing, and then the poster has no QR code. Whether the score is called today's
  // depends on `trueNow`, not directly on the phone's clock, and a score of 0 is shown as 0, since
  // only null and undefined become a dash.
  const link = sharedAddress(report)
  return (
    <div className={styles.poster}>
      <div className={styles.card}>
        <header>
          <strong>
            AI解读 · {date && `${formatDay(date, 'M月d日')} · `}
            {fishTypes}
          </strong>
          {address && (
            <span>
              <MapPin />
              {cityName}・{address}
            </span>
          )}
        </header>
        {advice && <Sections advice={advice} />}
        {advice?.signature && <em>{advice.signature}</em>}
      </div>
      <footer className={styles.footer}>
        <span>
          {date && isSameDay(date, trueNow()) && '今日'}综合钓况评分: {dayIndex ?? dash}
        </span>
        {link && <QRCodeSVG className={styles.code} value={link} level="M" marginSize={1} title="qr code" />}
      </footer>
    </div>
  )
}

/**
 * Simple parts are spread without a check: spreading undefined gives no properties, and a section
 * without content draws nothing. Bite windows and gear are checked first, because their lists are
 * read here.
 */
function Sections({ advice }: { advice: FishingAdviceData }) {
  const { outlook, biteWindows, technique, bait, gear, risks } = advice
  return (
    <>
      <Section icon={Fish} {...outlook} />
      {biteWindows && (
        <Section icon={Clock4} title={biteWindows.title}>
          {biteWindows.periods.map(({ time, reason }) => (
            <p key={time}>
              {time}
              {reason && ` (${reason})`}
            </p>
          ))}
          {biteWindows.comment && <p>{biteWindows.comment}</p>}
        </Section>
      )}
      <Section icon={Target} {...technique} />
      <Section icon={Worm} {...bait} />
      {gear && (
        <Section icon={FishingRod} title={gear.title}>
          {gear.content && <p>{gear.content}</p>}
          {gear.details.map(({ itemType, recommendation, reason }) => (
            <p key={itemType}>
              {itemType && `${itemType}: `}
              {recommendation}
              {reason && ` (${reason})`}
            </p>
          ))}
        </Section>
      )}
      <Section icon={TriangleAlert} {...risks} />
    </>
  )
}

/**
 * `content` wins over `children`: given both, only the text is drawn. Gear therefore passes its
 * summary as a child beside its details; as `content` it would push them out.
 */
interface SectionProps {
  icon: LucideIcon
  title?: string
  content?: string
  children?: ReactNode
}

/** Is left out when it has no content. */
function Section({ icon: Icon, title, content, children }: SectionProps) {
  // Also what makes a missing part vanish: only its icon arrives, and that alone would leave a
  // heading without a title.
  if (!content && !children) return null
  return (
    <section>
      <h3>
        <Icon />
        {title}
      </h3>
      {content ? <p>{content}</p> : children}
    </section>
  )
}
