/*
 * Lays out the compass: the dial, the heading in words, and the line with the user's position and
 * place names. All values come from one CompassModel, whose watches on heading and tilt end with
 * the page's life. Without a compass the dial turns pale and the heading's line explains why,
 * while bubble and position stay.
 */
import { MapPin } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { PageHeaderBar } from '../common/controls/PageHeaderBar'
import { usePageModel } from '../common/PageLife'
import { CompassDial } from './CompassDial'
import { CompassModel } from './CompassModel'
import styles from './CompassPage.module.css'

export const CompassPage = observer(() => {
  const model = usePageModel(life => new CompassModel(life))
  return (
    <div className={styles.page}>
      <PageHeaderBar title="指南针" className={styles.header} />
      <CompassDial turning={model.compassSupported} rotation={model.rotation} bubble={model.bubble} />
      <p className={model.compassSupported ? styles.heading : styles.missing}>{model.headingText}</p>
      <div className={styles.place}>
        <p>{model.positionLine}</p>
        {model.placeNames.length > 0 && (
          <p className={styles.names}>
            <MapPin />
            {model.placeNames.map(name => (
              <span key={name}>{name}</span>
            ))}
          </p>
        )}
      </div>
    </div>
  )
})
