/*
 * Lists the data layers with their switches, or says why there are none. Categories come from the
 * shared `dataLayers` in up to three levels: groups that unfold, their children, and plain tiles
 * below these. Switching and unfolding go through the panel's model, and the observers redraw from
 * what has changed.
 */
import { ChevronRight } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { PictureOr } from '../../common/controls/PictureOr'
import { SwitchRow } from '../../common/controls/SwitchRow'
import { WideButton } from '../../common/controls/WideButton'
import { absoluteImageUrl } from '../../common/imageUrl'
import { EmptyView } from '../../common/loading/loadStateViews'
import { dataLayers } from '../../map/dataLayers/DataLayers'
import { type LayerCategory, lakesLayer, riversLayer } from '../../map/dataLayers/layerCategory'
import { reportRetentionEvent } from '../../net/usageLog'
import { session } from '../../store/session'
import { pointListIcon } from '../../waters/place'
import { placePicture } from '../../waters/placePictures'
import styles from './DataLayerList.module.css'
import type { LayersPanelModel } from './LayersPanelModel'

export const DataLayerList = observer(({ model }: { model: LayersPanelModel }) => {
  // Categories are shown whenever there are some, signed in or not. The session matters only for
  // an empty list.
  if (dataLayers.categories.length > 0) {
    return dataLayers.categories.map(group => <Group key={group.id} group={group} model={model} />)
  }
  // To a signed-in user the list is simply empty; anyone else is invited to sign in.
  if (session.signedIn) return <EmptyView text="暂无图层数据" />
  return (
    <EmptyView text="登录后可查看更多图层数据">
      <p className={styles.invitation}>登录即可查看渔获、钓点、水域等内容</p>
      <div className={styles.signIn}>
        <WideButton onClick={() => model.signIn()}>去登录</WideButton>
      </div>
    </EmptyView>
  )
})

interface GroupProps {
  group: LayerCategory
  model: LayersPanelModel
}

const Group = observer(({ group, model }: GroupProps) => {
  const open = model.isExpanded(group)
  // A group without children gets neither an arrow nor a tap on its row, only the switch.
  const opens = group.children.length > 0
  return (
    <>
      <SwitchRow
        title={group.name}
        subtitle={group.description}
        checked={dataLayers.isShown(group)}
        onChange={shown => model.switchLayer(group, shown)}
        onClick={opens ? () => model.toggleExpanded(group) : undefined}
      >
        {opens && <ChevronRight className={`${styles.arrow} ${open ? styles.open : ''}`} />}
      </SwitchRow>
      {open && (
        <div className={styles.children}>
          {group.children.map(child => (
            <Child key={child.id} category={child} model={model} />
          ))}
        </div>
      )}
    </>
  )
})

/**
 * A tap on the row is merely reported to the usage log; the layer changes through `onChange`. The
 * tiles below have no switch of their own, are shown whether the layer is on or off, and do not
 * draw any children that they have.
 */
const Child = observer(({ category, model }: { category: LayerCategory; model: LayersPanelModel }) => (
  <>
    <SwitchRow
      icon={<CategoryPicture category={category} />}
      title={category.name}
      subtitle={category.description}
      checked={dataLayers.isShown(category)}
      onChange={shown => model.switchLayer(category, shown)}
      onClick={() => reportRetentionEvent('layer_manage_sub_click', `数据图层点击:${category.name}`)}
    />
    {category.children.length > 0 && (
      <div className={styles.tiles}>
        {category.children.map(each => (
          <span key={each.id} className={styles.tile}>
            <CategoryPicture category={each} />
            <span>
              <strong>{each.name}</strong>
              {each.description}
            </span>
          </span>
        ))}
      </div>
    )}
  </>
))

/**
 * By layer id, for the two layers whose picture is not looked up with `pointListIcon`.
 */
const waterPictures: Record<number, string> = { [riversLayer]: 'heliu', [lakesLayer]: 'shuiku' }

/** The server's own picture, else the one that the map shows for such places. */
function CategoryPicture({ category: { id, icon } }: { category: LayerCategory }) {
  // Worked out even when the server has an icon, since PictureOr takes it as the fallback. For
  // `riversLayer` the table gives 'heliu' and `pointListIcon` is not called. Without an icon, no
  // address is built.
  const own = placePicture(waterPictures[id] ?? pointListIcon(id))
  return <PictureOr address={icon && absoluteImageUrl(icon)} fallback={<img src={own} alt="" />} />
}
