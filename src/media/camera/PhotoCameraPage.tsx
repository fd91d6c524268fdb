/*
 * Ties a CameraModel in 'photo' mode to the life of its page, and ends that page with the photo as
 * its result.
 */
import { usePageLife, usePageModel } from '../../common/PageLife'
import { CameraModel } from './CameraModel'
import { CameraView } from './CameraView'

/** Closes with the photo that was taken. */
export function PhotoCameraPage() {
  const life = usePageLife()
  const camera = usePageModel(() => new CameraModel(life, 'photo'))
  return <CameraView camera={camera} onPhoto={photo => life.close(photo)} />
}
