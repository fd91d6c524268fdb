/*
 * Renders the form in which a marker is added or edited. One model, built from the form the page
 * receives, holds the draft, and the page's cards read from it and send back only the fields that
 * changed. Text, folder and display settings reach the draft through the model's change methods,
 * while photos go through the model's own photo list. Saving and leaving are handed to the model
 * too, so the components here keep no state of their own.
 */
import { Save, SquarePen } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { IconLabel } from '../../common/controls/IconLabel'
import { Page } from '../../common/controls/Page'
import { PlaceChips } from '../../common/controls/placeSheet'
import { WideButton } from '../../common/controls/WideButton'
import { usePageModel } from '../../common/PageLife'
import { DistanceFromUser } from '../../location/DistanceFromUser'
import { AttachedPhotoGrid } from '../../media/AttachedPhotoGrid'
import type { FormDraft } from '../../media/FormDraft'
import { session } from '../../store/session'
import { Choice, FolderCard, ZoomRangeSlider } from '../editorCards'
import { MarkerEditorModel } from './MarkerEditorModel'
import styles from './MarkerEditorPage.module.css'
import { MarkerMap } from './MarkerMap'
import type { MarkerDraft } from './markerDrafts'

type Props = { model: MarkerEditorModel }

/** A marker's name, place, folder and look. It is stored as it is when nothing is typed. */
export const MarkerEditorPage = observer(({ form }: { form: FormDraft<MarkerDraft> }) => {
  // The model takes the whole form, not just the draft, and is tied to the page's life. Its
  // methods are passed on below as bare functions (save, leave, editLook, changeDisplay), so they
  // have to work without being called on the model.
  const model = usePageModel(life => new MarkerEditorModel(life, form))
  // Disabled while a save is running, so that a second tap cannot start another one.
  const save = (
    <WideButton disabled={model.saving.busy} onClick={model.save}>
      <IconLabel icon={<Save />}>保存标记</IconLabel>
    </WideButton>
  )
  // The title depends on whether the model has a marker already: with one the page edits, without
  // one it adds. The remark's counter stays out of the way until the text gets near its limit of
  // 120: at 99 characters it is hidden, at 100 it appears. Both text fields are controlled by the
  // draft, so what is typed shows only once the change has reached it.
  return (
    <Page title={model.marker ? '编辑标记' : '添加标记'} footer={save} onBack={model.leave} bare>
      <CardColumn>
        <Head model={model} />
        <SoftCard title="标记信息" className={styles.fields}>
          <AppTextField
            label="标记名称"
            hintText="例如：夜钓点"
            maxLength={20}
            value={model.draft.title}
            onChanged={title => model.change({ title })}
          />
          <AppTextField
            label="备注"
            hintText="补充鱼情、路况、停车位等信息（可选）"
            multiline
            maxLength={120}
            showCounter={model.draft.description.length >= 100}
            value={model.draft.description}
            onChanged={description => model.change({ description })}
          />
        </SoftCard>
        <FolderCard
          kind="marker"
          folderId={model.folderId}
          onChosen={folderId => model.change({ folderId })}
        />
        <DisplayCard model={model} />
        <SoftCard title="图片">
          <AttachedPhotoGrid photos={model.photos} />
          <p className={styles.note}>
            {session.signedIn ? '先保存在本机，点“同步云端”后上传' : '未登录仅保存在本地，同步时自动上传'}
          </p>
        </SoftCard>
      </CardColumn>
    </Page>
  )
})

/**
 * The map gets the model's preview, while the text beneath reads title, address and position from
 * the model. Without an address a general word for a place stands in. Six decimals are for display
 * only; the position itself is not rounded.
 */
const Head = observer(({ model }: Props) => {
  const { position, preview, isMapMiddle } = model
  return (
    <SoftCard className={styles.head}>
      <MarkerMap marker={preview} />
      <button type="button" className={styles.editLook} onClick={model.editLook}>
        <SquarePen />
        编辑图标
      </button>
      <div className={styles.place}>
        <h2>{model.title}</h2>
        <p>{model.address ?? '位置点'}</p>
        <PlaceChips>
          <span>坐标系 {position.system.toUpperCase()}</span>
          <DistanceFromUser position={position} isMapMiddle={isMapMiddle} />
        </PlaceChips>
        <p className={styles.coordinates}>
          纬度 {position.lat.toFixed(6)} 经度 {position.lng.toFixed(6)}
        </p>
      </div>
    </SoftCard>
  )
})

/**
 * The slider and both switches edit the same display settings. Each switch sends just its own
 * field, so changeDisplay must merge what it gets into the rest; replacing the settings would lose
 * the zoom range.
 */
const DisplayCard = observer(({ model }: Props) => {
  const { display } = model.draft
  return (
    <SoftCard title="显示设置" className={styles.fields}>
      <ZoomRangeSlider range={display} onChanged={model.changeDisplay} />
      <Choice
        title="显示在地图上"
        hint="只有您自己能看到。关闭后仅保留记录，不在地图渲染"
        on={display.visibleOnMap}
        onChanged={on => model.changeDisplay({ visibleOnMap: on })}
      />
      <Choice
        title="显示名称"
        hint="关闭后仅显示图标，不显示标题文本"
        on={display.showNameLabel}
        onChanged={on => model.changeDisplay({ showNameLabel: on })}
      />
    </SoftCard>
  )
})
