/*
 * Lists the objects that lie directly in one folder and lets the user select some to move or
 * delete together. Outside selection a tap on a row opens the object; during it the same tap
 * toggles the object, the header offers select-all and done, and the footer holds the two batch
 * buttons. The state lives in FolderContentsModel, and while its batch is busy the controls of the
 * selection are disabled.
 */
import { Checkbox } from 'antd-mobile'
import { observer } from 'mobx-react-lite'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { WideButton } from '../../common/controls/WideButton'
import { LongList } from '../../common/loading/LongList'
import { EmptyView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import type { MapObject } from '../mapObject'
import { FolderContentsModel } from './FolderContentsModel'
import styles from './FolderContentsPage.module.css'
import { ObjectRow } from './ObjectRow'

type Props = { model: FolderContentsModel }

export const FolderContentsPage = observer(({ folderId }: { folderId: string }) => {
  const model = usePageModel(life => new FolderContentsModel(life, folderId))
  const { selecting, selected, objects } = model
  // When the last object goes, model.selecting turns false by itself, so the title falls back to
  // the folder's name, or to an empty text if the folder has gone too.
  return (
    <Page
      title={selecting ? `已选择 ${selected.length} 项` : (model.folder?.name ?? '')}
      actions={objects.length > 0 && <Actions model={model} />}
      footer={selecting && <BatchButtons model={model} />}
    >
      {objects.length === 0 && <EmptyView text="该文件夹暂无数据" />}
      <div className={styles.rows}>
        <LongList items={objects}>{object => <Row key={object.id} object={object} model={model} />}</LongList>
      </div>
    </Page>
  )
})

/**
 * toggleAll is handed over without its model, as are the two batch methods below, so they rely on
 * being bound to it.
 */
const Actions = observer(({ model }: Props) => {
  const { busy } = model.batch
  if (!model.selecting) return <HeaderAction label="批量" onClick={() => model.setSelecting(true)} />
  return (
    <>
      <HeaderAction
        label={model.allSelected ? '取消全选' : '全选'}
        disabled={busy}
        onClick={model.toggleAll}
      />
      <HeaderAction label="完成" disabled={busy} onClick={() => model.setSelecting(false)} />
    </>
  )
})

const BatchButtons = observer(({ model }: Props) => {
  const disabled = model.selected.length === 0 || model.batch.busy
  return (
    <div className={styles.buttons}>
      <WideButton disabled={disabled} onClick={model.moveSelected}>
        批量移动
      </WideButton>
      <WideButton look="danger" disabled={disabled} onClick={model.deleteSelected}>
        批量删除
      </WideButton>
    </div>
  )
})

/**
 * The row and the checkbox share one toggle. ItemRow puts its children beside its button and not
 * inside it, so a tap on the checkbox doesn't also press the row and undo itself.
 */
const Row = observer(({ object, model }: Props & { object: MapObject }) => {
  if (!model.selecting) return <ObjectRow object={object} withPosition onOpen={() => model.open(object)} />
  const [selected, disabled] = [model.isSelected(object), model.batch.busy]
  const toggle = () => model.toggle(object)
  return (
    <ObjectRow object={object} withPosition selected={selected} disabled={disabled} onOpen={toggle}>
      <Checkbox className={styles.check} checked={selected} disabled={disabled} onChange={toggle} />
    </ObjectRow>
  )
})
