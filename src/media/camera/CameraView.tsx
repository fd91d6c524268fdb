/*
 * Draws a camera from the state of one CameraModel: a top bar, a stage for the picture and a row
 * with the shutter. The stage shows a problem, a spinner or the live picture, whichever the
 * model's state calls for, and as observers the components follow that state without keeping a
 * copy. A photo leaves through onPhoto, whether the shutter took it or the system's camera did in
 * answer to a problem. Bar, stage and shutter need nothing from each other but the shared model,
 * so each can also be used alone.
 */
import { CameraOff, SwitchCamera, TriangleAlert, X, Zap, ZapOff } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { usePageLife } from '../../common/PageLife'
import type { FlashMode } from '../../platform/camera'
import { pickImage } from '../../platform/imagePicker'
import type { CameraModel } from './CameraModel'
import styles from './CameraView.module.css'
import { LivePicture } from './LivePicture'

interface Props {
  camera: CameraModel
  onPhoto: (photo: File) => void
  /** Lies over the picture, and is as large. */
  children?: ReactNode
  /** To the right of the shutter. */
  action?: ReactNode
}

/** A camera that fills its page. */
export const CameraView = observer(({ camera, onPhoto, children, action }: Props) => {
  return (
    <div className={styles.page}>
      <CameraTopBar camera={camera} />
      <div className={styles.stage}>
        <CameraStage camera={camera} onPhoto={onPhoto}>
          {children}
        </CameraStage>
      </div>
      <footer className={styles.bottom}>
        <div className={styles.slot}>
          {camera.canSwitch && (
            <button type="button" aria-label="切换摄像头" onClick={camera.switchCamera}>
              <SwitchCamera />
            </button>
          )}
        </div>
        <Shutter camera={camera} onPhoto={onPhoto} />
        <div className={styles.slot}>{action}</div>
      </footer>
    </div>
  )
})

export const Shutter = observer(({ camera, onPhoto }: Pick<Props, 'camera' | 'onPhoto'>) => {
  // takePhoto may come back without a photo; then onPhoto is not called and the page stays as it
  // is.
  const shoot = async () => {
    const photo = await camera.takePhoto()
    if (photo) onPhoto(photo)
  }
  return (
    <button
      type="button"
      className={styles.shutter}
      aria-label="拍照"
      disabled={!camera.live || camera.taking.busy}
      onClick={shoot}
    />
  )
})

interface StageProps extends Omit<Props, 'action'> {
  /** Fills the stage, and shows less of the picture. */
  covering?: boolean
}

/** The live picture, or what stands in its place. */
export const CameraStage = observer(({ camera, onPhoto, covering, children }: StageProps) => {
  // The order matters: a problem wins even if a live camera is still set, and having neither
  // counts as starting up. In both of these cases the children are not drawn.
  if (camera.problem) return <ProblemView camera={camera} onPhoto={onPhoto} />
  if (!camera.live) return <span className={styles.spinner} role="status" aria-label="正在启动相机" />
  return (
    <LivePicture camera={camera} live={camera.live} covering={covering}>
      {children}
    </LivePicture>
  )
})

/**
 * The labels name the mode that is set, not the one that a tap leads to. Being a Record over
 * FlashMode, it won't compile if a mode has no entry.
 */
const flashes: Record<FlashMode, { label: string; icon: ReactNode }> = {
  auto: {
    label: '闪光灯自动',
    icon: (
      <>
        <Zap />
        <small>A</small>
      </>
    ),
  },
  on: { label: '闪光灯常亮', icon: <Zap className={styles.lit} /> },
  off: { label: '闪光灯关闭', icon: <ZapOff /> },
}

export const CameraTopBar = observer(({ camera }: { camera: CameraModel }) => {
  const life = usePageLife()
  const { label, icon } = flashes[camera.flashMode]
  return (
    <header className={styles.top}>
      <button type="button" aria-label="关闭" onClick={() => life.close()}>
        <X />
      </button>
      {camera.live?.hasLight && (
        <button type="button" aria-label={label} onClick={camera.cycleFlashMode}>
          {icon}
        </button>
      )}
    </header>
  )
})

const ProblemView = observer(({ camera, onPhoto }: Pick<Props, 'camera' | 'onPhoto'>) => {
  // This goes past the model, so it needs no live picture.
  const systemCamera = async () => {
    const photo = await pickImage('camera')
    if (photo) onPhoto(photo)
  }
  // Built anew on each render, so the retry button follows camera.retryLabel. The keys must cover
  // every remedy of CameraProblem, since the remedy picks its button below: 'settings' gives 去设置
  // and camera.openSettings.
  const remedies = {
    retry: { label: camera.retryLabel, run: camera.retry },
    settings: { label: '去设置', run: camera.openSettings },
    systemCamera: { label: '使用系统相机', run: systemCamera },
  }
  // The `!` relies on CameraStage, which renders this only while there is a problem.
  const { text, remedy } = camera.problem!
  const { label, run } = remedies[remedy]
  return (
    <div className={styles.problem} role="alert">
      {remedy === 'settings' ? <CameraOff /> : <TriangleAlert />}
      <p>{text}</p>
      <button type="button" onClick={run}>
        {label}
      </button>
    </div>
  )
})
