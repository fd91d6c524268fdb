/*
 * Turns an opened catch into a form page. The draft is looked up under a LoadState, and only once
 * it is there does a CatchFormModel exist. Until then the page has a title but neither a publish
 * button nor its own way back. Afterwards the cards read the model's draft, write through its
 * change method, and leaving or publishing goes through the model too.
 */
import { observer } from 'mobx-react-lite'
import { CardColumn, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { SwitchRow } from '../../common/controls/SwitchRow'
import { WideButton } from '../../common/controls/WideButton'
import { LoadState } from '../../common/loading/LoadState'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { isProtected } from '../../fish/fishDetail'
import { CatchFormModel } from './CatchFormModel'
import styles from './CatchPublishPage.module.css'
import { findDraft, type OpenedCatch } from './findDraft'
import { PhotosCard } from './PhotosCard'
import { PlaceCard } from './PlaceCard'
import { SpeciesCard } from './SpeciesCard'

/** Gives true when the catch was published while the page was open. */
export const CatchPublishPage = observer((opened: OpenedCatch) => {
  // The same life goes to the loader and the form, so the reactions and the held draft that the
  // form registers with it end together with the page.
  const loading = usePageModel(
    life =>
      new LoadState(
        life,
        async (signal, subject) => new CatchFormModel(life, await findDraft(subject, signal)),
        {
          subject: opened,
          lasting: true,
        },
      ),
  )
  const form = loading.value
  // publish is handed over as a bare function, so it must stay bound to its model.
  const button = form && (
    <WideButton waiting={form.isSending} onClick={form.publish}>
      {form.isSending ? '发布中...' : '发布'}
    </WideButton>
  )
  // opened.catchId gives an edit its title while the draft still loads; form.isEdit covers a page
  // opened without a catchId whose draft turns out to have one.
  return (
    <Page
      title={opened.catchId || form?.isEdit ? '编辑渔获' : '发布渔获'}
      onBack={form && (() => void form.leave())}
      footer={button}
      tellsHours
      bare
    >
      <LoadView state={loading}>{model => <CatchForm model={model} />}</LoadView>
    </Page>
  )
})

const CatchForm = observer(({ model }: { model: CatchFormModel }) => {
  const { draft } = model
  // The share switch is left out for a withheld draft or a protected fish. Hiding it doesn't by
  // itself change isShared.
  return (
    <CardColumn resting={model.isSending}>
      {draft.why && <SoftCard className={styles.refusal}>{draft.why}</SoftCard>}
      <PlaceCard model={model} />
      <PhotosCard model={model} />
      <SpeciesCard model={model} />
      <SoftCard>
        <SwitchRow
          title="放流"
          checked={draft.isReleased}
          onChange={isReleased => model.change({ isReleased })}
        />
        {!draft.withheldFor && !(draft.fish && isProtected(draft.fish)) && (
          <SwitchRow
            title="分享到钓友圈"
            checked={draft.isShared}
            onChange={isShared => model.change({ isShared })}
          />
        )}
      </SoftCard>
    </CardColumn>
  )
})
