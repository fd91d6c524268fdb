import { observer } from 'mobx-react-lite'
import type { Gcj02 } from '../common/coordinates'
import { LoadingView } from '../common/loadStateViews'
import { baseMaps } from '../map/BaseMaps'
import { MapView } from '../map/MapView'
import { SourceNotice } from '../map/SourceNotice'
import { usePageModel } from '../navigation/PageLife'
import { HomeMapModel } from './HomeMapModel'
import styles from './HomeMapPage.module.css'
import { MapButtons } from './MapButtons'

interface HomeMapPageProps {
  /** Leads to the toolbox, which then works for the given place. */
  openToolbox: (place?: { position: Gcj02; address?: string }) => void
}

export const HomeMapPage = observer((_props: HomeMapPageProps) => {
  const model = usePageModel(life => new HomeMapModel(life))
  return (
    <div className={styles.page}>
      {model.placed && (
        <MapView map={model.map}>
          {baseMaps.showCenterCross && <span className={styles.cross} />}
          <SourceNotice text={baseMaps.base?.sourcesNum} />
        </MapView>
      )}
      <MapButtons model={model} />
      <Cover model={model} />
    </div>
  )
})

const Cover = observer(({ model }: { model: HomeMapModel }) => (
  <div className={`${styles.cover} ${model.covered ? '' : styles.lifted}`}>
    <LoadingView text="正在加载地图..." />
  </div>
))
