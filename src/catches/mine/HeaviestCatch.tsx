/*
 * Shows the heaviest catch as a card with photo, name, weight and place. The caller hands it a
 * BestCatch that surely has a weight, and decides through onOpen where a press leads; the share
 * button stays within this module and asks its question first.
 */
import { Share2 } from 'lucide-react'
import { estimateMark, weightText } from '../../caught/catchSummary'
import { SoftCard } from '../../common/controls/cards'
import { Photo } from '../../common/controls/PhotoTile'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { imageUrl500 } from '../../common/imageUrl'
import { askQuestion } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import type { BestCatch } from './catchHome'
import styles from './HeaviestCatch.module.css'

/**
 * The open button has no text, so its label is what a screen reader reads. The share button stands
 * beside it, not inside, so a press on that one doesn't open the catch as well.
 */
export const HeaviestCatch = ({ best, onOpen }: { best: BestCatch; onOpen: () => void }) => (
  <SoftCard className={styles.card}>
    {best.photo && (
      <span className={styles.photo}>
        <Photo address={imageUrl500(best.photo)} />
      </span>
    )}
    <button type="button" className={styles.open} aria-label={`查看渔获 ${best.fishName}`} onClick={onOpen} />
    <div className={styles.texts}>
      <small>👑 历史巅峰记录</small>
      <h2>{best.fishName}</h2>
      <p className={styles.weight}>
        <ValueWithUnit mark={estimateMark(best.isEstimated)} value={weightText(best.weight)} unit="kg" />
      </p>
      <p>{best.place ?? '未知水域'}</p>
    </div>
    <button type="button" className={styles.share} aria-label="分享" onClick={() => sharePoster(best)}>
      <Share2 />
    </button>
  </SoftCard>
)

async function sharePoster({ fishName, weight, isEstimated }: BestCatch) {
  // A fish of 12 kg stands here as "12.0kg" behind its name, with the same estimate mark as on the
  // card.
  const content = `${fishName} · ${estimateMark(isEstimated)}${weightText(weight)}kg`
  const isWanted = await askQuestion({ title: '分享海报', content, confirm: '去分享', cancel: '关闭' })
  if (isWanted) showToast('分享海报功能开发中')
}
