/*
 * Lets the user write a review in a draft that has to be opened first. LoadState opens it and
 * holds the resulting model, and LoadView shows the form once that is there. The form writes each
 * tap and change of text straight into the model, so the submit button in the footer needs nothing
 * from the form and simply calls the model.
 */
import { Star } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { AppTextField } from '../../common/controls/AppTextField'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { LoadState } from '../../common/loading/LoadState'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { AttachedPhotoGrid } from '../../media/AttachedPhotoGrid'
import { reviewLimits } from '../../shared/formLimits'
import { ReviewComposerModel } from './ReviewComposerModel'
import styles from './ReviewComposerPage.module.css'
import type { ReviewedPlace } from './reviewedPlace'

/** Stars, words and photos about a place. Closes with true once they are sent. */
export const ReviewComposerPage = observer(({ place }: { place: ReviewedPlace }) => {
  // The model is itself the loaded value here. The loader skips its first argument and opens the
  // draft for the subject, which is the place.
  const form = usePageModel(
    life =>
      new LoadState(life, (_, subject) => ReviewComposerModel.open(life, subject), {
        subject: place,
        lasting: true,
      }),
  )
  // Undefined until the draft is open. The footer lies outside LoadView and is drawn before that,
  // hence the optional calls: without a model the button is disabled and shows its usual words.
  const model = form.value
  return (
    <Page
      title={`评价 ${place.name}`}
      footer={
        <WideButton disabled={!model?.draft.canSend} onClick={() => model?.submitReview()}>
          {model?.draft.sendingText ?? '提交评价'}
        </WideButton>
      }
      bare
    >
      <LoadView state={form}>{loaded => <ReviewForm model={loaded} />}</LoadView>
    </Page>
  )
})

/**
 * A star counts as pressed up to the chosen number, so a tap on the third presses 1, 2 and 3. The
 * text field is capped at the same longest length that validateReview checks, while the shortest
 * is checked only on submitting. The number of photos in the title is read from the attached
 * photos, not written out a second time.
 */
const ReviewForm = observer(({ model }: { model: ReviewComposerModel }) => (
  <CardColumn resting={model.draft.isResting}>
    <SoftCard title="综合评分" trailing={<Needed />}>
      <div className={styles.rating}>
        {[1, 2, 3, 4, 5].map(stars => (
          <button
            key={stars}
            type="button"
            aria-label={`${stars}星`}
            aria-pressed={stars <= model.rating}
            onClick={() => model.rate(stars)}
          >
            <Star />
          </button>
        ))}
        {model.ratingWord}
      </div>
    </SoftCard>
    <SoftCard title="评价内容" trailing={<Needed />}>
      <AppTextField
        multiline
        rows={6}
        label="评价内容"
        hintText="展开说说您的看法吧..."
        value={model.content}
        maxLength={reviewLimits.longest}
        showCounter
        onChanged={model.write}
      />
    </SoftCard>
    <SoftCard title={`上传图片（最多${model.photos.most}张）`}>
      <AttachedPhotoGrid
        photos={model.photos}
        question={{ title: '提示', content: '确定删除这张照片吗？' }}
      />
    </SoftCard>
  </CardColumn>
))

/**
 * Marks the two cards without which validateReview refuses to send; photos are not checked there
 * and carry no mark.
 */
const Needed = (): ReactNode => <span className={styles.needed}>必填</span>
