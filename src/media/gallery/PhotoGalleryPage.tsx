/*
 * Draws a grid of one album's photos, with a title that opens an album picker, a button that
 * finishes the choice and a bar for limited access. One `PhotoGalleryModel` holds the album,
 * access, photos and selection. The observer components read from it and redraw when what they
 * read changes, while taps go back to it as calls. The preview page is pushed with this model and
 * the index of the tapped photo.
 */
import { ChevronDown, ImagePlus, Images } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { EmptyView, LoadView, PagedView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { push } from '../../navigation/stack'
import { galleryPreviewPage } from '../pages'
import { photoLibrary } from '../photoLibrary'
import { AlbumPickerSheet } from './AlbumPickerSheet'
import { albumDisplayName } from './albumDisplayName'
import { GalleryTile } from './GalleryTile'
import { type GalleryChoice, PhotoGalleryModel } from './PhotoGalleryModel'
import styles from './PhotoGalleryPage.module.css'

/** Closes with the chosen photos. */
export const PhotoGalleryPage = observer((choice: GalleryChoice) => {
  const model = usePageModel(life => new PhotoGalleryModel(life, photoLibrary, choice))
  const [choosing, setChoosing] = useState(false)
  const { album, albums } = model
  // Disabled while the albums are missing or an empty list, as `!albums.value?.length` is true for
  // both.
  const title = (
    <button
      type="button"
      className={styles.title}
      disabled={!albums.value?.length}
      onClick={() => setChoosing(true)}
    >
      {album ? albumDisplayName(album.name) : '所有照片'}
      <ChevronDown />
    </button>
  )
  // `model.show` is handed over without its object, as are `model.finish` and `model.chooseMore`
  // below, so these methods must keep their `this` when called alone.
  return (
    <Page title={title} actions={<DoneButton model={model} />} pinned={<LimitedNotice model={model} />} bare>
      <LoadView state={albums}>{() => <Content model={model} />}</LoadView>
      <AlbumPickerSheet
        visible={choosing}
        onClose={() => setChoosing(false)}
        library={model.library}
        albums={albums.value ?? []}
        current={album}
        onChosen={model.show}
      />
    </Page>
  )
})

const DoneButton = observer(({ model }: { model: PhotoGalleryModel }) => {
  const count = model.selection.photos.length
  const { preparedCount } = model
  if (count === 0) return null
  // A `preparedCount` of 0 already means that preparing has begun, hence the comparison with
  // `undefined`: with 3 photos chosen the label goes from 完成(3) to 处理中 0/3, and the button is
  // disabled until the count is `undefined` again.
  const label = preparedCount === undefined ? `完成(${count})` : `处理中 ${preparedCount}/${count}`
  return <HeaderAction label={label} disabled={preparedCount !== undefined} onClick={model.finish} />
})

const Content = observer(({ model }: { model: PhotoGalleryModel }) => {
  const { access, photos } = model
  // Access comes before the photos, so that a refusal is not shown as a missing album. Any value
  // other than the two named ones, `undefined` too, ends here.
  if (access !== 'granted' && access !== 'limited') return <Refused model={model} />
  if (!photos) return <EmptyView text="没有找到相册" />
  // The index is looked up at the tap, by identity in the items loaded so far: the third tile
  // gives 2.
  const open = (index: number) => void push(galleryPreviewPage, { model, index })
  return (
    <div className={styles.grid}>
      <PagedView inGrid list={photos} empty="暂无内容" end={`共 ${photos.items.length} 张`}>
        {photo => (
          <GalleryTile
            key={photo.id}
            model={model}
            photo={photo}
            onOpen={() => open(photos.items.indexOf(photo))}
          />
        )}
      </PagedView>
    </div>
  )
})

const Refused = ({ model }: { model: PhotoGalleryModel }) => (
  <div className={styles.refused} role="alert">
    <Images strokeWidth={1.2} />
    <strong>相册权限</strong>
    请允许访问相册
    <button type="button" className={styles.main} onClick={() => model.openSettings()}>
      打开设置
    </button>
  </div>
)

/** Some photos are missing here, and the user knows why. */
const LimitedNotice = observer(({ model }: { model: PhotoGalleryModel }) => {
  // Without access `Refused` fills the page instead, so this bar is for `limited` alone.
  if (model.access !== 'limited') return null
  // True for `phoneLibrary` and false for `browserLibrary`, which therefore gets no settings
  // button here.
  const { settingsGiveAll } = model.library
  return (
    <div className={styles.limited}>
      <span>仅可访问部分照片</span>
      <button type="button" disabled={model.adding.busy} onClick={model.chooseMore}>
        <ImagePlus />
        允许访问更多照片
      </button>
      {settingsGiveAll && (
        <button type="button" onClick={() => model.openSettings('请在设置中选择"允许访问所有照片"')}>
          去设置
        </button>
      )}
    </div>
  )
})
