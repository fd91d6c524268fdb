/*
 * Shows the page on which a user reports what is wrong with a place. The page opens a
 * `PlaceFeedbackModel` through a `LoadState`, and the form appears once that has loaded. Type
 * grid, fields, photos and description all work on this one model, so choosing a type in the grid
 * changes the fields below it. The button that sends stands in the footer, outside the loaded
 * part, and therefore has to cope with a model that isn't there yet.
 */
import {
  Ban,
  BookText,
  Camera,
  CircleHelp,
  Clock,
  Droplets,
  Fish,
  Info,
  Lightbulb,
  type LucideIcon,
  MapPin,
  Phone,
  Store,
  Toilet,
} from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { AppTextField } from '../../common/controls/AppTextField'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { WideButton } from '../../common/controls/WideButton'
import { LoadState } from '../../common/loading/LoadState'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { supportStaff } from '../../community/supportStaff'
import { AttachedPhotoGrid } from '../../media/AttachedPhotoGrid'
import { CorrectionFields } from './CorrectionFields'
import { type CorrectedPlace, PlaceFeedbackModel } from './PlaceFeedbackModel'
import styles from './PlaceFeedbackPage.module.css'

/** Lets the user put right what the app says of a place. */
export const PlaceFeedbackPage = observer(({ place }: { place: CorrectedPlace }) => {
  const form = usePageModel(
    life =>
      new LoadState(life, (_, subject) => PlaceFeedbackModel.open(life, subject), {
        subject: place,
        lasting: true,
      }),
  )
  // Undefined until the draft has been opened; the button below is disabled for that time.
  const model = form.value
  // While the draft has a `sendingText`, it takes the place of the button's usual label.
  const send = (
    <WideButton disabled={!model?.canSubmitFeedback} onClick={model?.submit}>
      {model?.draft.sendingText ?? '提交反馈'}
    </WideButton>
  )
  return (
    <Page title="信息反馈" footer={send} bare>
      <LoadView state={form}>{loaded => <FeedbackForm model={loaded} place={place} />}</LoadView>
    </Page>
  )
})

/**
 * The fields are left out for types that ask for none, such as location or images; photos and the
 * description are offered for each type.
 */
const FeedbackForm = observer(({ model, place }: { model: PlaceFeedbackModel; place: CorrectedPlace }) => (
  <CardColumn resting={model.draft.isResting}>
    {place.name && (
      <p className={styles.place}>
        <MapPin />
        正在纠错: <strong>{place.name}</strong>
      </p>
    )}
    <SoftCard icon={Lightbulb} title="帮助我们改进" className={styles.intro}>
      如果您发现信息有误或有任何建议，请选择相应的反馈类型并提供详细信息。您的反馈将帮助我们提供更好的服务。
    </SoftCard>
    <SoftCard title="选择反馈类型">
      <TypeGrid model={model} />
    </SoftCard>
    <SoftCard title="填写反馈信息" className={styles.form}>
      {model.type.fields.length > 0 && <CorrectionFields model={model} />}
      <div>
        <p className={styles.label}>上传照片 (可选，最多{model.photos.most}张)</p>
        <AttachedPhotoGrid
          photos={model.photos}
          question={{ title: '提示', content: '确定要删除这张图片吗?' }}
        />
        <p className={styles.tip}>上传现场照片可以帮助我们更快地审核</p>
      </div>
      <div>
        <p className={styles.label}>补充说明 (必填)</p>
        <AppTextField
          label="补充说明"
          hintText="请详细描述需要反馈的信息..."
          multiline
          rows={5}
          maxLength={500}
          showCounter
          value={model.description}
          onChanged={model.describe}
        />
      </div>
    </SoftCard>
    <PromiseOfStaff />
  </CardColumn>
))

/**
 * Renders nothing until the support staff has loaded, so the notice doesn't point to a contact
 * that may not be available.
 */
const PromiseOfStaff = observer(() => {
  const staff = usePageModel(supportStaff)
  if (!staff.value) return null
  return <p className={styles.notice}>您的反馈将在审核后更新。如需紧急处理，请联系客服。</p>
})

/**
 * Keyed by the ids of the correction types. An id without an entry, such as 'other', gets the
 * question mark in `TypeGrid`.
 */
const typeIcons: Record<string, LucideIcon> = {
  basic_info: Info,
  location: MapPin,
  time_fee: Clock,
  contact: Phone,
  facilities: Toilet,
  rules: BookText,
  fish_species: Fish,
  fishing_ban: Ban,
  water_quality: Droplets,
  images: Camera,
  closed: Store,
}

/**
 * The pressed button is found by identity, not by id. That works because `model.type` is picked
 * from the same `model.types` array, built once per model; a list built anew on each read would
 * leave no button pressed.
 */
const TypeGrid = observer(({ model }: { model: PlaceFeedbackModel }) => (
  <div className={styles.types}>
    {model.types.map(type => {
      const Icon = typeIcons[type.id] ?? CircleHelp
      return (
        <button
          key={type.id}
          type="button"
          className={styles.type}
          aria-pressed={type === model.type}
          onClick={() => model.choose(type)}
        >
          <Icon />
          {type.label}
        </button>
      )
    })}
  </div>
))
