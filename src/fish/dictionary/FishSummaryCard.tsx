/*
 * Draws the head card of a species: picture with badges, names, description, tags and the origin
 * of the texts. Each part checks its own field and leaves no gap when that is unknown, so a
 * sparsely known species still gets a tidy card. The caller can add something beside the name and
 * at the bottom, while the card itself holds no state except whether the sources are unfolded.
 */
import { ChevronDown } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { SoftCard } from '../../common/controls/cards'
import { Photo } from '../../common/controls/PhotoTile'
import { absoluteImageUrl } from '../../common/imageUrl'
import { classificationOf, type FishDetail, isProtected } from '../fishDetail'
import { WarningNote } from '../WarningNote'
import styles from './FishSummaryCard.module.css'

interface Props {
  fish: FishDetail
  /** Stands beside the name. */
  trailing?: ReactNode
  /** Below all that is known. */
  children?: ReactNode
}

/** How the species looks, what it is called and where it belongs. */
export function FishSummaryCard({ fish, trailing, children }: Props) {
  // The lists are tested with length > 0 below, not with length alone, since React would print a
  // bare 0 for an empty list.
  const { scientificName, localCommonNames, morphologicalDescription, morphologicalTags } = fish
  return (
    <SoftCard className={styles.card}>
      <div className={styles.picture}>
        <Photo address={absoluteImageUrl(fish.fishImage)} alt={fish.fishName} />
        <Badges fish={fish} />
      </div>
      <div className={styles.texts}>
        {isProtected(fish) && <WarningNote>保护鱼类，误捕后请立即放回</WarningNote>}
        <div className={styles.head}>
          <h2 className={styles.name}>{fish.fishName}</h2>
          {trailing}
        </div>
        {scientificName && (
          <p className={styles.scientific} lang="la">
            {scientificName}
          </p>
        )}
        {localCommonNames.length > 0 && <p className={styles.note}>俗名：{localCommonNames.join('、')}</p>}
        {morphologicalDescription && <p className={styles.description}>{morphologicalDescription}</p>}
        {morphologicalTags.length > 0 && (
          <div className={styles.tags}>
            {morphologicalTags.map(tag => (
              <span key={tag}>{tag}</span>
            ))}
          </div>
        )}
        <Sources fish={fish} />
        {children}
      </div>
    </SoftCard>
  )
}

function Badges({ fish }: { fish: FishDetail }) {
  // Three outcomes: "是" gives 保护鱼类, "否" gives 非保护鱼类, and a missing value stays undefined, which
  // the filter below drops, so that an unknown status is not shown as unprotected.
  const protection = fish.protectedAnimal && (isProtected(fish) ? '保护鱼类' : '非保护鱼类')
  const badges = [protection, fish.salinity].filter(Boolean)
  // Without this an empty badge container would lie over the picture.
  if (badges.length === 0) return null
  return (
    <div className={styles.badges}>
      {badges.map(badge => (
        <span key={badge} data-protected={badge === protection && isProtected(fish)}>
          {badge}
        </span>
      ))}
    </div>
  )
}

/** A tap on the classification tells where the texts come from. */
function Sources({ fish }: { fish: FishDetail }) {
  const [expanded, setExpanded] = useState(false)
  // Unknown ranks are left out beforehand, so no stray separators appear: order and family alone
  // give "鲤形目 · 鲤科", and nothing known gives an empty string.
  const classification = classificationOf(fish).join(' · ')
  // With no sources there is nothing to unfold, so the classification is plain text and not a
  // button; if it is empty too, nothing is drawn.
  if (!fish.dataSources) return classification && <p className={styles.sources}>{classification}</p>
  // The button needs some text even when the classification is empty, hence the fallback label
  // 来源说明.
  return (
    <>
      <button
        type="button"
        className={`${styles.sources} ${styles.opening}`}
        aria-expanded={expanded}
        onClick={() => setExpanded(!expanded)}
      >
        {classification || '来源说明'}
        <b>来源</b>
        <ChevronDown />
      </button>
      {expanded && <p className={styles.sources}>{fish.dataSources}</p>}
    </>
  )
}
