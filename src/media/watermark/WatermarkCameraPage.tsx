/*
 * Shows the camera with the live stamp over its picture, a button for the stamp's settings and a
 * notice about doubtful time. The model owns all state; the page only draws it and hands photos,
 * drags and taps back.
 */
import { Settings2 } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { usePageModel } from '../../common/PageLife'
import { CameraView } from '../camera/CameraView'
import { measureStampText } from './composeWatermark'
import { WatermarkCameraModel, type WatermarkCameraProps } from './WatermarkCameraModel'
import styles from './WatermarkCameraPage.module.css'
import { WatermarkCard } from './WatermarkCard'

export const WatermarkCameraPage = observer((props: WatermarkCameraProps) => {
  const model = usePageModel(life => new WatermarkCameraModel(life, props, measureStampText))
  const edit = (
    <button type="button" aria-label="水印设置" onClick={model.edit}>
      <Settings2 />
    </button>
  )
  // The card is missing while the model has no stamp, as before the camera is live. Without
  // `onDragged` it cannot be moved.
  return (
    <CameraView camera={model.camera} onPhoto={model.preview} action={edit}>
      {model.stamp && (
        <WatermarkCard stamp={model.stamp} onDragged={props.stampDragAllowed ? model.change : undefined} />
      )}
      {model.notice && (
        <p className={styles.notice} role="status">
          {model.notice}
        </p>
      )}
    </CameraView>
  )
})
