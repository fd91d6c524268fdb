/*
 * Shows the base maps as a grid of tiles, followed by one for adding another. A tap chooses a map
 * in the shared `baseMaps`, and the observer then marks the new tile; holding a tile or adding a
 * map goes through the model of the panel.
 */
import { Map as MapIcon, Plus } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { onHold } from '../../common/controls/onHold'
import { PictureOr } from '../../common/controls/PictureOr'
import { absoluteImageUrl } from '../../common/imageUrl'
import { baseMaps } from '../../map/BaseMaps'
import styles from './BaseMapGrid.module.css'
import type { LayersPanelModel } from './LayersPanelModel'

/**
 * The chosen tile is found by id, not by object, and none is marked while there is no base map.
 * The handlers of `onHold` are spread after `onClick`, so one of the same name would replace it.
 */
export const BaseMapGrid = observer(({ model }: { model: LayersPanelModel }) => (
  <div className={styles.grid}>
    {baseMaps.baseMaps.map(source => (
      <button
        type="button"
        key={source.id}
        className={styles.tile}
        aria-pressed={source.id === baseMaps.base?.id}
        onClick={() => baseMaps.choose(source)}
        {...onHold(() => void model.openSourceActions(source))}
      >
        <span className={styles.logo}>
          <PictureOr address={absoluteImageUrl(source.logo)} fallback={<MapIcon />} />
        </span>
        <span className={styles.name}>{source.name}</span>
      </button>
    ))}
    <button type="button" className={styles.tile} onClick={() => void model.addCustomBaseMap()}>
      <span className={styles.logo}>
        <Plus />
      </span>
      <span className={styles.name}>添加底图</span>
    </button>
  </div>
))
