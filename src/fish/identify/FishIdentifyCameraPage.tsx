import { Images, Info, type LucideIcon, SwitchCamera } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { usePageModel } from '../../common/PageLife'
import { CameraStage, CameraTopBar, Shutter } from '../../media/camera/CameraView'
import { FishIdentifyCameraModel } from './FishIdentifyCameraModel'
import styles from './FishIdentifyCameraPage.module.css'

/** Names the fish on a photo, fresh or from the album. */
export const FishIdentifyCameraPage = observer(() => {
  const model = usePageModel(life => new FishIdentifyCameraModel(life))
  const { camera, identifying, identify, chooseFromAlbum } = model
  return (
    <div className={styles.page}>
      <CameraTopBar camera={camera} />
      <div className={styles.stage}>
        <CameraStage camera={camera} onPhoto={identify} />
      </div>
      <footer className={styles.bottom}>
        <p className={styles.hint}>
          <Info />
          尽量完整拍下鱼体，光线均匀、背景简洁时识别更稳定。拍照或从相册选择后会自动开始识别。
        </p>
        <div className={styles.controls}>
          <SideControl
            icon={SwitchCamera}
            label="翻转"
            onTap={camera.canSwitch ? camera.switchCamera : undefined}
          />
          <Shutter camera={camera} onPhoto={identify} />
          <SideControl icon={Images} label="相册" onTap={chooseFromAlbum} />
        </div>
      </footer>
      {identifying.busy && <Identifying />}
    </div>
  )
})

interface SideControlProps {
  icon: LucideIcon
  label: string
  /** Missing while it can do nothing. */
  onTap?: () => void
}

const SideControl = ({ icon: Icon, label, onTap }: SideControlProps) => (
  <button type="button" className={styles.side} disabled={!onTap} onClick={onTap}>
    <span>
      <Icon />
    </span>
    {label}
  </button>
)

/** Takes every touch until there is an answer. */
const Identifying = () => (
  <div className={styles.cover}>
    <div className={styles.card} role="status">
      <span className={styles.spinner} />
      <b>AI 正在识别鱼种</b>
      <p>请稍候，识别完成后会自动跳转结果页</p>
    </div>
  </div>
)
