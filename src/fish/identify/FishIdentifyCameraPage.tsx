/*
 * Offers the camera for naming a fish, or an explanation where the server cannot do that. The
 * first component asks the server and picks between the two; only a clear no leads to the
 * explanation, from which a catch can be recorded by hand instead. The camera page joins the
 * camera's views with the model, so that a photo from any source ends in the same call. While a
 * photo is being identified, a cover lies over everything.
 */
import { Images, Info, type LucideIcon, SwitchCamera } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { catchPhotoSourceSheet } from '../../catches/pages'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { LoadState } from '../../common/loading/LoadState'
import { EmptyView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { CameraStage, CameraTopBar, Shutter } from '../../media/camera/CameraView'
import { requireSignIn } from '../../navigation/requireSignIn'
import { showSheet } from '../../navigation/showSheet'
import { canIdentifyFish } from '../api'
import { FishIdentifyCameraModel } from './FishIdentifyCameraModel'
import styles from './FishIdentifyCameraPage.module.css'

/** Names the fish on a photo, fresh or from the album, where the server has somebody who can. */
export const FishIdentifyCameraPage = observer(() => {
  const possible = usePageModel(life => new LoadState(life, canIdentifyFish))
  // The camera waits for no answer: without one the first photo tells.
  return possible.value === false ? <NobodyIdentifies /> : <IdentifyCamera />
})

const NobodyIdentifies = () => (
  <Page title="拍照识鱼">
    <EmptyView text="这里还不能识别照片上的鱼，记录渔获时请自己选择鱼种">
      <WideButton onClick={fillIn}>发渔获</WideButton>
    </EmptyView>
  </Page>
)

/**
 * Signing in comes first, and refusing it ends the matter. The sheet then yields a function to
 * run, or nothing if no source was picked; the function is called only after the sheet has given
 * its result.
 */
async function fillIn() {
  if (await requireSignIn()) await (await showSheet(catchPhotoSourceSheet))?.()
}

const IdentifyCamera = observer(() => {
  const model = usePageModel(life => new FishIdentifyCameraModel(life))
  // These methods are handed on as bare callbacks, without the model before the dot, so they
  // depend on staying bound to it.
  const { camera, identifying, identify, chooseFromAlbum } = model
  // The stage and the shutter can both deliver a photo, and both get the same identify. The cover
  // is drawn last, over the controls, and goes away by itself once the model is no longer busy.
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

/**
 * One of the small buttons on either side of the shutter.
 */
interface SideControlProps {
  icon: LucideIcon
  label: string
  /** Missing while it can do nothing. */
  onTap?: () => void
}

/**
 * A missing onTap also disables the button, so no separate flag can disagree with it. The switch
 * of cameras uses this where the device has just one to offer.
 */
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
