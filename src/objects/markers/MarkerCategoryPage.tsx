/*
 * Shows marker categories as buttons with pins, first a strip of twelve and then a grid for each
 * group, and closes with the key of the one pressed. The look passed in gives the colour of the
 * grids and the category that is marked as chosen.
 */
import { CircleCheck } from 'lucide-react'
import { Fragment } from 'react'
import { SectionHeading } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { usePageLife } from '../../common/PageLife'
import styles from './MarkerCategoryPage.module.css'
import { MarkerPinView } from './MarkerPinView'
import { type MarkerCategory, markerCategories } from './markerCategory'
import { type MarkerStyle, newMarkerStyle } from './markerStyle'

/**
 * Must match the group of the categories to the letter; one with another group shows up in no
 * grid. The order here is the order on the page.
 */
const groups = ['常用', '户外', '钓鱼']

/** What a marker can stand for, as pins: the usual ones in their own colours, all in the marker's colour. */
export function MarkerCategoryPage({ look }: { look: MarkerStyle }) {
  // Without a colour the category keeps its own. One of the first twelve can appear twice, and
  // then both are marked as chosen.
  const choice = (category: MarkerCategory, colour?: string) => (
    <Choice
      key={category.key}
      style={newMarkerStyle(category, colour)}
      chosen={category.key === look.category.key}
    />
  )
  return (
    <Page title="选择标签图标">
      <SectionHeading title="固定参考图标" />
      <div className={styles.strip}>{markerCategories.slice(0, 12).map(category => choice(category))}</div>
      {groups.map(group => (
        <Fragment key={group}>
          <SectionHeading title={group} />
          <div className={styles.grid}>
            {markerCategories
              .filter(category => category.group === group)
              .map(category => choice(category, look.fillColor))}
          </div>
        </Fragment>
      ))}
    </Page>
  )
}

function Choice({ style, chosen }: { style: MarkerStyle; chosen: boolean }) {
  // The key goes to whoever opened this page; nothing is stored here.
  const life = usePageLife()
  const { key, name } = style.category
  return (
    <button type="button" className={styles.choice} aria-pressed={chosen} onClick={() => life.close(key)}>
      <MarkerPinView style={style} />
      {name}
      {chosen && <CircleCheck />}
    </button>
  )
}
