/*
 * Shows the views for loading, empty and failed content, then photo tiles, thumbnails, forms with
 * attached photos, a photo gallery and a chart. The sample data is built once when the module
 * loads and handed down from there, so it outlives each render. Taps lead out of the component: to
 * a toast, to the image viewer, or through `push` to the gallery page.
 */
import { ChartView } from '../../common/charts/ChartView'
import { SoftCard } from '../../common/controls/cards'
import { PhotoTile } from '../../common/controls/PhotoTile'
import { WideButton } from '../../common/controls/WideButton'
import { LoadingShapes } from '../../common/loading/LoadingShapes'
import { EmptyView } from '../../common/loading/loadStateViews'
import { FailedView, LoadingView } from '../../common/loading/waitingViews'
import { showToast } from '../../common/popups/toast'
import { AttachedPhotoGrid } from '../../media/AttachedPhotoGrid'
import { AttachedPhotos } from '../../media/AttachedPhotos'
import { appCamera, appGallery, systemAlbum } from '../../media/choosePhotos'
import { openImageViewer, photoGalleryPage } from '../../media/pages'
import { Thumbnails } from '../../media/Thumbnails'
import { push } from '../../navigation/stack'
import { Sample } from './Sample'
import styles from './Workshop.module.css'

const hours = ['06:00', '09:00', '12:00', '15:00', '18:00']
/**
 * Values and hours are matched by position: 06:00 has 18, 12:00 has 25. A new hour needs a new
 * value at the same index.
 */
const chart = {
  grid: { top: 20, right: 16, bottom: 28, left: 36 },
  xAxis: { type: 'category', data: hours },
  yAxis: { type: 'value' },
  series: [{ type: 'line', smooth: true, data: [18, 21, 25, 24, 20], itemStyle: { color: '#2a6d80' } }],
}

/**
 * In seconds, where `Date.now()` gives milliseconds. The second tile goes back 7 * 24 * 3600 =
 * 604800 of them, a week. As both times also serve as keys, they are taken once here and not anew
 * in each render.
 */
const now = Date.now() / 1000
/**
 * The order counts: the dated tiles show index 0, the captioned one index 1, and it opens the
 * viewer with that same 1.
 */
const photos = ['/files/angler-1.jpg', '/files/missing.jpg']
/**
 * Made outside the component, so that a render does not replace them and lose what was attached.
 * The first starts with one photo of at most three, the second with none given. `most` is also
 * their key below, so it must differ between them.
 */
const forms = [
  new AttachedPhotos({ most: 3, sources: { 从相册选择: systemAlbum } }, photos.slice(0, 1)),
  new AttachedPhotos({ most: 5, sources: { 拍照: appCamera, 从手机相册选择: appGallery } }),
]

export function ContentSamples() {
  return (
    <>
      <Sample name="loadStateViews">
        <div className={styles.panel}>
          <LoadingView />
        </div>
        <div className={styles.panel}>
          <EmptyView />
        </div>
        <div className={styles.panel}>
          <FailedView retry={() => showToast('重试')} />
        </div>
      </Sample>
      <Sample name="LoadingShapes">
        <div className={styles.half}>
          <LoadingShapes />
        </div>
        <div className={styles.half}>
          <LoadingShapes shape="rows" />
        </div>
      </Sample>
      <Sample name="PhotoTile">
        {[now, now - 7 * 24 * 3600].map(takenAt => (
          <div key={takenAt} className={styles.third}>
            <PhotoTile address={photos[0]!} takenAt={takenAt} onClick={() => openImageViewer(photos)} />
          </div>
        ))}
        <div className={styles.third}>
          <PhotoTile address={photos[1]!} caption="2026/05/01" onClick={() => openImageViewer(photos, 1)} />
        </div>
      </Sample>
      <Sample name="Thumbnails">
        <Thumbnails photos={photos} />
      </Sample>
      <Sample name="AttachedPhotoGrid">
        {forms.map(attached => (
          <div key={attached.most} className={styles.wide}>
            <SoftCard>
              <AttachedPhotoGrid photos={attached} />
            </SoftCard>
          </div>
        ))}
      </Sample>
      <Sample name="photoGalleryPage">
        <WideButton look="outlined" onClick={() => push(photoGalleryPage, { most: 9, withVideos: true })}>
          照片和视频
        </WideButton>
      </Sample>
      <Sample name="ChartView">
        <div className={styles.panel}>
          <ChartView option={chart} />
        </div>
      </Sample>
    </>
  )
}
