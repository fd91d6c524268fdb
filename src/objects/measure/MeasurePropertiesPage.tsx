/*
 * Lays out the page for a measurement's properties around one MeasurePropertiesModel. The cards
 * read the model's draft and send edits back through change and changeStyle, so nothing they do
 * reaches the store until the footer button calls save. The parts are observers, which is why the
 * head follows the name, folder and colours while the user is still editing them. Figures and
 * creation time are fixed when the model is made.
 */
import { Slider } from 'antd-mobile'
import { Save } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { IconLabel } from '../../common/controls/IconLabel'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { formatMoment } from '../../common/format'
import { usePageModel } from '../../common/PageLife'
import { ColourSwatches } from '../ColourSwatches'
import { Choice, FolderCard, folderName, ZoomRangeSlider } from '../editorCards'
import type { MeasurePropertiesProps } from '../pages'
import { MeasurePropertiesModel } from './MeasurePropertiesModel'
import styles from './MeasurePropertiesPage.module.css'
import { MeasureSign } from './MeasureSign'
import { areaText, formatDistanceShort, resultText } from './measureMath'
import { kindNames } from './measureRecord'

type Props = { model: MeasurePropertiesModel }

/** A measurement's name, folder and look. */
export const MeasurePropertiesPage = observer((subject: MeasurePropertiesProps) => {
  // The model gets the page's life because it asks before leaving and closes the page itself with
  // the stored object.
  const model = usePageModel(life => new MeasurePropertiesModel(life, subject))
  // The button is off while a save runs, so a second tap can't start another one.
  const save = (
    <WideButton disabled={model.saving.busy} onClick={model.save}>
      <IconLabel icon={<Save />}>保存并完成</IconLabel>
    </WideButton>
  )
  return (
    <Page
      title={subject.measurement ? '编辑测量属性' : '新建测量属性'}
      footer={save}
      onBack={model.leave}
      bare
    >
      <CardColumn>
        <Head model={model} />
        <Geometry model={model} />
        <FolderCard
          kind="measure"
          hint="点击进入文件夹页面选择"
          folderId={model.folderId}
          onChosen={folderId => model.change({ folderId })}
        />
        <SoftCard title="名称">
          <AppTextField
            label="名称"
            hintText="例如：桥下测距"
            maxLength={40}
            value={model.draft.name}
            onChanged={name => model.change({ name })}
          />
        </SoftCard>
        <Colours model={model} />
        <Look model={model} />
        <Display model={model} />
      </CardColumn>
    </Page>
  )
})

/**
 * The values are taken out of the model in the parameter list, which still runs inside the
 * observed render, so their changes are noticed. While the name is blank the kind's name stands in
 * for it, but only here: saving still asks for a name.
 */
const Head = observer(({ model: { kind, draft, figures, folderId } }: Props) => (
  <SoftCard className={styles.head}>
    <MeasureSign kind={kind} style={draft.style} />
    <div>
      <h2>{draft.name.trim() || kindNames[kind]}</h2>
      <p>
        {kind === 'area' ? '面积' : '长度'} {resultText(kind, figures)}
      </p>
      {folderId !== undefined && <p>{folderName(folderId)}</p>}
    </div>
  </SoftCard>
))

/**
 * A new measurement shows the time at which its model was made, not that of saving. The same
 * lengthMeters serves both kinds under different labels.
 */
const Geometry = observer(({ model: { kind, figures, createdAt } }: Props) => (
  <SoftCard title="几何信息" className={styles.figures}>
    {kind === 'area' && <p>面积: {areaText(figures)}</p>}
    <p>
      {kind === 'area' ? '边长' : '总长度'}: {formatDistanceShort(figures.lengthMeters)}
    </p>
    <p>创建时间: {formatMoment(createdAt)}</p>
  </SoftCard>
))

const colours = ['#FF8A00', '#2D8FF3', '#32B67A', '#F05252', '#9B51E0', '#FFC62A', '#1F2937', '#FFFFFF']

/**
 * A distance has no fill to choose, but its fillColorHex stays in the style untouched, because
 * changeStyle replaces only the keys it is given.
 */
const Colours = observer(({ model }: Props) => {
  const { strokeColorHex, fillColorHex } = model.draft.style
  return (
    <SoftCard title="颜色" className={styles.fields}>
      <h3>线条颜色</h3>
      <ColourSwatches
        title="线条颜色"
        colours={colours}
        chosen={strokeColorHex}
        onChosen={colour => model.changeStyle({ strokeColorHex: colour })}
      />
      {model.kind === 'area' && (
        <>
          <h3>填充颜色</h3>
          <ColourSwatches
            title="填充颜色"
            colours={colours}
            chosen={fillColorHex}
            onChosen={colour => model.changeStyle({ fillColorHex: colour })}
          />
        </>
      )}
      <p>最后一个颜色可自定义</p>
    </SoftCard>
  )
})

/**
 * The slider's type also allows a pair of values for a range, so Number narrows it to the single
 * one used here. Widths move in halves and show one decimal: 3 reads as 3.0. The zoom slider takes
 * the whole style as its range and hands its changes straight to changeStyle, so it must report
 * them under the style's own keys.
 */
const Look = observer(({ model }: Props) => {
  const { strokeWidth, zIndex } = model.draft.style
  return (
    <SoftCard title="样式" className={styles.fields}>
      <h3>线宽: {strokeWidth.toFixed(1)}</h3>
      <Slider
        aria-label="线宽"
        min={1}
        max={12}
        step={0.5}
        value={strokeWidth}
        onChange={width => model.changeStyle({ strokeWidth: Number(width) })}
      />
      <h3>绘制优先级: {zIndex}</h3>
      <Slider
        aria-label="绘制优先级"
        min={0}
        max={10}
        value={zIndex}
        onChange={priority => model.changeStyle({ zIndex: Number(priority) })}
      />
      <ZoomRangeSlider range={model.draft.style} onChanged={model.changeStyle} />
    </SoftCard>
  )
})

/**
 * Switching visibleOnMap off keeps the record, and the map overlay still draws the measurement for
 * as long as it is the chosen object. The area switch is offered for areas alone.
 */
const Display = observer(({ model }: Props) => {
  const { style } = model.draft
  return (
    <SoftCard title="显示设置" className={styles.fields}>
      <Choice
        title="显示在地图上"
        hint="关闭后仅保留记录，不渲染图形"
        on={style.visibleOnMap}
        onChanged={on => model.changeStyle({ visibleOnMap: on })}
      />
      <Choice
        title="显示名字"
        on={style.showNameLabel}
        onChanged={on => model.changeStyle({ showNameLabel: on })}
      />
      {model.kind === 'area' && (
        <Choice
          title="显示面积"
          on={style.showAreaValue}
          onChanged={on => model.changeStyle({ showAreaValue: on })}
        />
      )}
      <Choice
        title="在底图上方增强显示"
        hint="开启后会使用更高填充可见度"
        on={style.showAboveBaseMap}
        onChanged={on => model.changeStyle({ showAboveBaseMap: on })}
      />
    </SoftCard>
  )
})
