/*
 * Lets the user set a marker's colour, content, sizes and label position under a live preview. All
 * controls call the model's change with only the fields they touch; the model replaces its look,
 * and the observers draw the preview and controls from it again. Choosing a sign opens a further
 * page and waits for the key it closes with. The button at the bottom applies the look, while
 * going back runs the model's check for unapplied changes.
 */
import { Slider } from 'antd-mobile'
import { Shapes } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { clamp } from '../../base/numbers'
import { AppTextField } from '../../common/controls/AppTextField'
import { ChoiceChip, ChoiceChips } from '../../common/controls/ChoiceChip'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { IconLabel } from '../../common/controls/IconLabel'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { usePageModel } from '../../common/PageLife'
import { push } from '../../navigation/stack'
import { ColourSwatches } from '../ColourSwatches'
import { type MarkerStyleProps, markerKindPage } from '../pages'
import { MarkerMap } from './MarkerMap'
import { MarkerStyleModel } from './MarkerStyleModel'
import styles from './MarkerStylePage.module.css'
import { markerKindOf } from './markerKind'
import { firstCharacter } from './markerPicture'
import { labelPositions, markerStyleToJson, withKind, withLabelAt } from './markerStyle'

const colours = [
  '#FF8A00',
  '#2E7DFF',
  '#12B886',
  '#FF4D4F',
  '#7A5AF8',
  '#36CFC9',
  '#13C2C2',
  '#2F54EB',
  '#1677FF',
  '#1D39C4',
  '#F5222D',
  '#FA541C',
  '#FAAD14',
  '#A0D911',
  '#52C41A',
  '#389E0D',
  '#722ED1',
  '#B37FEB',
  '#D4380D',
  '#434343',
  '#111827',
]
/**
 * Indexed by the label positions, so a new position needs a name here too.
 */
const positionNames = { top: '上', bottom: '下', left: '左', right: '右' }

/** How a marker looks, seen on the map while it changes. */
export const MarkerStylePage = observer((props: MarkerStyleProps) => {
  const { marker } = props
  const model = usePageModel(life => new MarkerStyleModel(life, props))
  // The method is taken off the model here, so it must stay bound to it.
  const { look, change } = model
  // The order of the spreads matters: the edited look overrides the stored style, and fields that
  // the look does not cover are kept. The name label is switched on last, even if the marker hides
  // its name, since its size and position could not be judged otherwise. This holds for the
  // preview only; the look passed to the opener is not touched by it.
  const style = { ...marker.style, ...markerStyleToJson(look), showNameLabel: true }
  // A sample title replaces the marker's own, so that there is a label to see even for a marker
  // without a name.
  const drawn = { ...marker, title: '示例名称', style }
  // The second slider follows what the pin shows. The scales of the character and of the sign are
  // separate fields, so switching between the two keeps both values. A label position goes through
  // withLabelAt together with the present look, instead of being set as a single field like the
  // sizes.
  return (
    <Page
      title="图标配置"
      onBack={model.leave}
      pinned={
        <div className={styles.preview}>
          <MarkerMap marker={drawn} />
          <span>预览</span>
        </div>
      }
      footer={<WideButton onClick={model.apply}>应用图标配置</WideButton>}
      bare
    >
      <CardColumn>
        <Inside model={model} />
        <SoftCard title="配色" trailing={`${look.kind.name} · ${look.kind.group}`}>
          <ColourSwatches
            colours={colours}
            chosen={look.fillColor}
            onChosen={fillColor => change({ fillColor })}
            title="标记颜色"
          />
          <p className={styles.note}>最后一个颜色可自定义</p>
        </SoftCard>
        <SoftCard title="尺寸与位置">
          <Size
            label="图标大小"
            value={look.scale}
            from={0.8}
            to={1.8}
            onChanged={scale => change({ scale })}
          />
          {look.showsCharacter ? (
            <Size
              label="内部文字大小"
              value={look.characterScale}
              from={0.7}
              to={1.8}
              onChanged={characterScale => change({ characterScale })}
            />
          ) : (
            <Size
              label="内部图标大小"
              value={look.signScale}
              from={0.6}
              to={1.6}
              onChanged={signScale => change({ signScale })}
            />
          )}
          <Size
            label="名称文字大小"
            value={look.labelFontSize}
            from={9}
            to={18}
            onChanged={labelFontSize => change({ labelFontSize })}
          />
          <h3 className={styles.label}>名称位置</h3>
          <ChoiceChips>
            {labelPositions.map(position => (
              <ChoiceChip
                key={position}
                chosen={look.labelPosition === position}
                onChoose={() => change(withLabelAt(look, position))}
              >
                {positionNames[position]}
              </ChoiceChip>
            ))}
          </ChoiceChips>
        </SoftCard>
      </CardColumn>
    </Page>
  )
})

/** What the pin shows: its kind's sign, or one character. */
const Inside = observer(({ model }: { model: MarkerStyleModel }) => {
  // Switching between sign and character changes just the flag, so the kind and the typed
  // character are both kept for switching back. Typed text is cut down by firstCharacter before it
  // is stored.
  const { look, change } = model
  const chooseKind = async () => {
    const key = await push(markerKindPage, { look })
    // Reads the look from the model again, not the one captured before the wait, so that the kind
    // is put on the latest look. A page closed without a key changes nothing.
    if (key) change(withKind(model.look, markerKindOf(key)))
  }
  return (
    <SoftCard title="内部内容">
      <div className={styles.inside}>
        <ChoiceChips>
          <ChoiceChip chosen={!look.showsCharacter} onChoose={() => change({ showsCharacter: false })}>
            内部图标
          </ChoiceChip>
          <ChoiceChip chosen={look.showsCharacter} onChoose={() => change({ showsCharacter: true })}>
            内部文字
          </ChoiceChip>
        </ChoiceChips>
        {look.showsCharacter ? (
          <AppTextField
            label="内部文字"
            hintText="输入 1 个字"
            value={look.character}
            onChanged={text => change({ character: firstCharacter(text) })}
          />
        ) : (
          <WideButton look="outlined" onClick={chooseKind}>
            <IconLabel icon={<Shapes />}>选择图标</IconLabel>
          </WideButton>
        )}
      </div>
    </SoftCard>
  )
})

/**
 * Both limits are inclusive, and the value may lie outside them when it comes from a stored style.
 */
interface SizeProps {
  label: string
  value: number
  from: number
  to: number
  onChanged: (value: number) => void
}

/**
 * Only the slider's thumb is clamped; the number beside it shows the real value. With a range of
 * 0.8 to 1.8 and a stored 2, the text reads 2.00 and the thumb stands at 1.8, and the stored 2
 * stays until the user moves the slider. A chosen value is rounded to two decimals to remove
 * floating-point noise: 1.1500000000000001 becomes 1.15. The inner conversion is there because the
 * slider's type also allows a pair of values, which occurs only in range mode.
 */
const Size = ({ label, value, from, to, onChanged }: SizeProps) => (
  <div className={styles.size}>
    <span className={styles.label}>{label}</span>
    <output>{value.toFixed(2)}</output>
    <Slider
      aria-label={label}
      min={from}
      max={to}
      step={0.01}
      value={clamp(value, from, to)}
      onChange={chosen => onChanged(Number(Number(chosen).toFixed(2)))}
    />
  </div>
)
