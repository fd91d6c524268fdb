/*
 * Draws the scanner: the camera's picture, a viewfinder over it, a way back, and tiles for the
 * album and the torch. `CodeScanModel` does the searching and closes the page with a text; the
 * components only read its state and hand taps and photos to it. A tile that can't be used now
 * gets no `onTap`, which disables it.
 */
import { ArrowLeft, Flashlight, FlashlightOff, Images, type LucideIcon } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { ViewfinderOverlay } from '../../common/drawings/ViewfinderOverlay'
import { usePageLife, usePageModel } from '../../common/PageLife'
import { type CodeFormat, CodeReader } from '../../platform/codes/CodeReader'
import { CameraStage } from '../camera/CameraView'
import { CodeScanModel } from './CodeScanModel'
import styles from './CodeScanPage.module.css'

interface Props {
  /** Without them, every QR code and barcode counts. */
  formats?: CodeFormat[]
}

/** Closes with the text of a code. */
export const CodeScanPage = observer(({ formats }: Props) => {
  // For the back button, which closes the page without a result, so whoever opened it gets no
  // text.
  const life = usePageLife()
  const model = usePageModel(life => new CodeScanModel(life, new CodeReader(formats)))
  // The model's methods are handed on below without their object, so they work only while they
  // stay bound to it.
  const { camera, recognising } = model
  return (
    <div className={styles.page}>
      <div className={styles.stage}>
        <CameraStage camera={camera} onPhoto={model.recognise} covering />
      </div>
      {!camera.problem && <Viewfinder />}
      <header className={styles.top}>
        <button type="button" className={styles.back} aria-label="返回" onClick={() => life.close()}>
          <ArrowLeft />
        </button>
        <div>
          <h1>扫一扫</h1>
          <p>将二维码或条形码放入框内</p>
        </div>
      </header>
      <footer className={styles.actions}>
        <ScanActionTile
          icon={Images}
          label={recognising.busy ? '识别中...' : '本地相册'}
          onTap={recognising.busy ? undefined : model.recogniseFromAlbum}
        />
        <TorchTile model={model} />
      </footer>
    </div>
  )
})

/**
 * Left out when the camera has a problem, as there is nothing to aim at; the album still works
 * then.
 */
const Viewfinder = () => (
  <>
    <ViewfinderOverlay colour="#5ad1e6" />
    <div className={styles.window}>
      <span className={styles.line} />
      <p>支持扫码与相册识别</p>
    </div>
  </>
)

/**
 * An observer of its own, so that a change of the torch redraws this tile and not the whole page.
 */
const TorchTile = observer(({ model }: { model: CodeScanModel }) => {
  const { live, flashMode } = model.camera
  // Covers a camera that isn't live yet as well as one without a light.
  if (!live?.hasLight) return <ScanActionTile icon={FlashlightOff} label="无闪光灯" />
  return flashMode === 'on' ? (
    <ScanActionTile icon={Flashlight} label="闪光灯开" onTap={model.toggleTorch} />
  ) : (
    <ScanActionTile icon={FlashlightOff} label="闪光灯关" onTap={model.toggleTorch} />
  )
})

/**
 * The prop `icon` is renamed because JSX takes a lower-case tag for an HTML element.
 */
function ScanActionTile({
  icon: Icon,
  label,
  onTap,
}: {
  icon: LucideIcon
  label: string
  onTap?: () => void
}) {
  return (
    <button type="button" className={styles.tile} disabled={!onTap} onClick={onTap}>
      <Icon />
      <span>{label}</span>
    </button>
  )
}
