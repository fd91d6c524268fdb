/*
 * Lets the user write the description and attach photos, with a line below that tells how the
 * uploads stand. Text goes to the draft at every change, while the photo grid works on the model's
 * AttachedPhotos directly; the form model copies those into the draft by itself.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { AppTextField } from '../../common/controls/AppTextField'
import { SoftCard } from '../../common/controls/cards'
import { AttachedPhotoGrid } from '../../media/AttachedPhotoGrid'
import { uploadProgress } from '../../media/uploads/uploadProgress'
import { photosOf } from '../../media/uploads/waitingPhotos'
import { catchLimits } from '../../shared/formLimits'
import type { CatchFormModel } from './CatchFormModel'
import styles from './PhotosCard.module.css'
import { PhotoTipsSheet } from './PhotoTipsSheet'

/** What the angler tells and shows. */
export const PhotosCard = observer(({ model }: { model: CatchFormModel }) => {
  // Only this card needs to know whether the examples are open, so it isn't part of the form
  // model.
  const [tipsOpen, setTipsOpen] = useState(false)
  return (
    <SoftCard className={styles.card}>
      <AppTextField
        plain
        multiline
        className={styles.words}
        label="描述"
        hintText="说说用的钓法/饵料，鱼情、环境吧，优质清晰的内容更容易被推荐哦~"
        maxLength={catchLimits.longest}
        value={model.draft.content}
        onChanged={content => model.change({ content })}
      />
      <AttachedPhotoGrid
        photos={model.photos}
        question={{ title: '删除图片', content: '确定删除这张图片吗？' }}
      />
      <p className={styles.note}>
        <span>
          最多上传{model.photos.most}张
          <UploadState draftId={model.draft.id} />
        </span>
        <button type="button" onClick={() => setTipsOpen(true)}>
          查看示例
        </button>
      </p>
      <PhotoTipsSheet visible={tipsOpen} onClose={() => setTipsOpen(false)} />
    </SoftCard>
  )
})

const UploadState = observer(({ draftId }: { draftId: string }) => {
  // A photo without an address isn't up yet; this covers the refused ones as well.
  const photos = photosOf('catch', draftId).filter(({ address }) => address === undefined)
  const refused = photos.filter(({ refusal }) => refusal !== undefined)
  // A refusal goes before progress. With three photos left and two refused, the text counts 2 but
  // gives only the reason of the first.
  if (refused.length > 0) return `，${refused.length}张无法上传：${refused[0]!.refusal}`
  // React renders nothing for false, so the note ends after the allowed number.
  if (photos.length === 0) return false
  // One photo with progress is enough: of three left with one moving, the text says that 3 are
  // being uploaded.
  const isUnderWay = photos.some(({ id }) => uploadProgress.of(id) !== undefined)
  return isUnderWay ? `，正在上传${photos.length}张图片...` : `，${photos.length}张等待上传`
})
