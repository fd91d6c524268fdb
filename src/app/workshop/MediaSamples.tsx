/*
 * Opens the camera page and tells in a toast what came back from it.
 */
import { showToast } from '../../common/overlays/toast'
import { photoCameraPage } from '../../media/pages'
import { push } from '../../navigation/stack'
import { Sample, Trigger } from './Sample'

const takePhoto = async () => {
  const photo = await push(photoCameraPage)
  // Without a photo the toast says so. A size of 1234567 is shown as 1235 kB.
  showToast(photo ? `${photo.name} ${Math.round(photo.size / 1000)} kB` : '没有拍照')
}

export const MediaSamples = () => (
  <Sample name="photoCameraPage">
    <Trigger label="拍照" run={takePhoto} />
  </Sample>
)
