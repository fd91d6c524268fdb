/*
 * Shows the form for a base map of the user's own: name, coordinate system and zoom range in one
 * card, the tile address in another, help below. Fields hold no text themselves; each shows
 * `model.form` and sends its edits back through the model, so a scanned code appears in them as
 * typed text would. Saving, scanning and leaving are the model's work too.
 */
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { WideButton } from '../../common/controls/WideButton'
import { usePageModel } from '../../common/PageLife'
import type { FormDraft } from '../../media/FormDraft'
import { ChoiceField } from './ChoiceField'
import { coordinateTypes, highestZoom, MapSourceEditorModel, type SourceForm } from './MapSourceEditorModel'
import styles from './MapSourceEditorPage.module.css'

/**
 * One more entry than `highestZoom`, because level 0 counts: 0 to 22 makes 23 choices.
 */
const zoomLevels = Array.from({ length: highestZoom + 1 }, (_, zoom) => zoom)
/**
 * The braces have no dollar sign before them, so the marks stay literal text in this template. The
 * line break is part of the hint.
 */
const addressHint = `在此粘贴图源的瓦片服务地址如:
星图地球瓦片地址:https://tiles{serverpart}.geovisearth.com/base/v1/img/{z}/{x}/{y}?format=webp&tmsIds=w&token=你的key`

/**
 * Each paragraph also serves as its own React key, so no two may be equal.
 */
const help = [
  '一个正确的瓦片服务地址中必须存在{x}、{y}、{z}，分别代表瓦片服务中的x、y坐标以及z地图缩放等级。{serverpart}一般用作为多源参数，默认会取1-3。',
  '不知道图源在哪里？去百度搜一搜奥维，新知的图源二维码保存到相册，再用右上角的「扫码添加」扫扫看，有惊喜~',
]

/** Closes with true when the server has taken the source. */
export const MapSourceEditorPage = observer(({ form }: { form: FormDraft<SourceForm> }) => {
  // The draft is opened by the caller before the page is pushed, so the form is filled from the
  // first render.
  const model = usePageModel(life => new MapSourceEditorModel(life, form))
  // Read during render, so the button is disabled and relabelled for as long as a save runs, and
  // comes back if it fails.
  const { busy } = model.saving
  const save = (
    <WideButton disabled={busy} onClick={() => model.saveMapSource()}>
      {busy ? '保存中...' : '保存'}
    </WideButton>
  )
  // Going back runs `model.leave`, which asks first when the draft has changes. A bare close would
  // skip that question.
  return (
    <Page
      title={model.isNew ? '添加图源' : '编辑图源'}
      actions={<HeaderAction label="扫码添加" onClick={model.scan} />}
      footer={save}
      onBack={model.leave}
      bare
    >
      <CardColumn>
        <Basics model={model} />
        <SoftCard title="瓦片地址">
          <AppTextField
            multiline
            rows={6}
            value={model.form.tileUrl}
            onChanged={tileUrl => model.change({ tileUrl })}
            hintText={addressHint}
            label="瓦片地址"
            maxLength={500}
            showCounter
          />
        </SoftCard>
        <div className={styles.help}>
          <span>说明：</span>
          <div>
            {help.map(paragraph => (
              <p key={paragraph}>{paragraph}</p>
            ))}
          </div>
        </div>
      </CardColumn>
    </Page>
  )
})

/**
 * The zoom fields call `setZoomMin` and `setZoomMax`, not `change`, which would let the ends
 * cross: choosing a minimum of 21 over a maximum of 20 has to raise both.
 */
const Basics = observer(({ model }: { model: MapSourceEditorModel }) => (
  <SoftCard className={styles.basics}>
    <div className={styles.labelled}>
      <h2>图源名称</h2>
      <AppTextField
        value={model.form.name}
        onChanged={name => model.change({ name })}
        hintText="输入图源名称"
        maxLength={24}
        showCounter
      />
    </div>
    <ChoiceField
      label="坐标系"
      value={model.form.coordinateType}
      choices={coordinateTypes}
      textOf={system => system.toUpperCase()}
      onChosen={coordinateType => model.change({ coordinateType })}
    />
    <div className={styles.zooms}>
      <ChoiceField
        label="最小层级"
        value={model.form.zoomMin}
        choices={zoomLevels}
        onChosen={zoom => model.setZoomMin(zoom)}
      />
      <ChoiceField
        label="最大层级"
        value={model.form.zoomMax}
        choices={zoomLevels}
        onChosen={zoom => model.setZoomMax(zoom)}
      />
    </div>
  </SoftCard>
))
