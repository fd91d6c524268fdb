/*
 * Edits the stamp's settings beside a sample that follows each change. One state object feeds all
 * sections; the colours and switches send partial changes, which are merged into a new object. The
 * opener gets that object only when the header's action closes the page with it. The sample goes
 * through the same layout and drawing as the real stamp, but with a fixed place and photo size.
 */
import { Clock, Crosshair, Fish, MapPin, Palette } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { gcj02 } from '../../base/coordinates'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { SwitchRow } from '../../common/controls/SwitchRow'
import { usePageLife } from '../../common/PageLife'
import { measureStampText } from './composeWatermark'
import { layOutStamp } from './stampLayout'
import { openTextColourPalette } from './TextColourPalette'
import { StampDrawing } from './WatermarkCard'
import styles from './WatermarkEditorPage.module.css'
import {
  colorPresets,
  type Shot,
  type WatermarkColorPreset,
  type WatermarkSettings,
  watermarkTextColour,
} from './watermarkSettings'

/**
 * Each key names an on-off setting. `as const` keeps the keys literal, so that `settings[key]` is
 * typed as that setting and a wrong name does not compile.
 */
const items = [
  { key: 'showTime', title: '显示时间', subtitle: '拍摄时间戳', icon: <Clock /> },
  { key: 'showCoordinates', title: '显示经纬度', subtitle: 'Lat / Lng 信息', icon: <Crosshair /> },
  { key: 'showAddress', title: '显示地址', subtitle: '地理位置文本', icon: <MapPin /> },
  { key: 'showBrand', title: '显示 Logo 和应用名', subtitle: '品牌标识行', icon: <Fish /> },
] as const

interface Props {
  settings: WatermarkSettings
}

/** Closes with the changed settings when the user is done. */
export function WatermarkEditorPage({ settings: before }: Props) {
  const life = usePageLife()
  const [settings, setSettings] = useState(before)
  // Builds a new object instead of writing into the old one, so the settings that the opener
  // passed in stay as they were.
  const change = (changes: Partial<WatermarkSettings>) => setSettings({ ...settings, ...changes })
  return (
    <Page title="水印编辑" actions={<HeaderAction label="完成" onClick={() => life.close(settings)} />} bare>
      <CardColumn>
        <Section title="效果预览" purpose="你在这里调整的样式会同步到拍摄和保存结果">
          <Sample settings={settings} />
        </Section>
        <Section title="文字颜色" purpose="选择常用色，或使用调色盘精确取色">
          <TextColours settings={settings} onChange={change} />
        </Section>
        <Section title="显示项" purpose="按需开启或关闭不同的水印信息">
          {items.map(({ key, ...row }) => (
            <SwitchRow
              key={key}
              {...row}
              checked={settings[key]}
              onChange={checked => change({ [key]: checked })}
            />
          ))}
        </Section>
      </CardColumn>
    </Page>
  )
}

const Section = ({ title, purpose, children }: { title: string; purpose: string; children: ReactNode }) => (
  <SoftCard title={title}>
    <p className={styles.purpose}>{purpose}</p>
    {children}
  </SoftCard>
)

/**
 * A fixed place, so the sample needs neither a location nor a photo.
 */
const sampleShot: Omit<Shot, 'time'> = {
  position: gcj02(31.2304, 121.4737),
  address: '上海市静安区南京西路 1266 号',
}

/** The lower left part of a photo. */
function Sample({ settings }: Props) {
  // Spread after the settings, these override a place to which the user has dragged the stamp;
  // otherwise it could lie outside the part that the sample shows.
  const place = { leftFraction: undefined, bottomFraction: undefined }
  // Taken once, so the sample's time stands still while settings change.
  const [time] = useState(() => new Date())
  // The view box below cuts x from 0 to 700 and y from 715 to 1000 out of this square.
  const photo = { width: 1000, height: 1000 }
  const stamp = layOutStamp(photo, { ...sampleShot, time }, { ...settings, ...place }, measureStampText)
  return (
    <div className={styles.sample}>
      {stamp ? (
        <svg viewBox="0 715 700 285" role="img" aria-label="水印效果">
          <StampDrawing stamp={stamp} />
        </svg>
      ) : (
        '当前未显示任何水印内容'
      )}
    </div>
  )
}

function TextColours({
  settings,
  onChange,
}: Props & { onChange: (changes: Partial<WatermarkSettings>) => void }) {
  // A custom colour goes before the preset, which stays stored beside it but is not shown as
  // pressed.
  const { colorPreset, customColour } = settings
  // The palette starts from the colour now in use, be it preset or custom. Cancelling gives no
  // colour and changes nothing.
  const pick = async () => {
    const colour = await openTextColourPalette(watermarkTextColour(settings))
    if (colour) onChange({ customColour: colour })
  }
  // Choosing a preset must name `customColour` as undefined: changes are merged, so leaving it out
  // would keep the custom colour in force.
  return (
    <div className={styles.colours}>
      {(Object.keys(colorPresets) as WatermarkColorPreset[]).map(preset => (
        <button
          key={preset}
          type="button"
          className={styles.colour}
          style={{ '--colour': colorPresets[preset].colour } as object}
          aria-pressed={!customColour && preset === colorPreset}
          onClick={() => onChange({ colorPreset: preset, customColour: undefined })}
        >
          <span className={styles.dot} />
          {colorPresets[preset].label}
        </button>
      ))}
      <button
        type="button"
        className={styles.colour}
        style={{ '--colour': customColour } as object}
        aria-pressed={customColour !== undefined}
        onClick={pick}
      >
        {customColour ? <span className={styles.dot} /> : <Palette />}
        调色盘
      </button>
    </div>
  )
}
