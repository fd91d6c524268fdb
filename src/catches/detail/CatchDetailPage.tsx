/*
 * Draws the page of one catch from a single `CatchDetailModel` made with the page's life. Until
 * `shown` is there, the header has a plain title and neither actions nor foot bar; afterwards the
 * photos, the card with the words, the conditions and the comments all read from it. Menu and foot
 * bar both open the composer through `model.comments`. The composer stands outside `LoadView`, so
 * whether it is drawn does not hang on the state of the load.
 */
import { CircleHelp, Ellipsis, MessageCircle, PencilLine } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ComponentProps } from 'react'
import { Avatar } from '../../common/controls/Avatar'
import { ChinaClockNote } from '../../common/controls/ChinaClockNote'
import { CardColumn, CardHeading } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { dash } from '../../common/format'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { FollowButton } from '../../community/FollowButton'
import { PersonName } from '../../community/PersonName'
import { articlePage, helpArticles } from '../../community/pages'
import { push } from '../../navigation/stack'
import { PraiseButton } from '../PraiseButton'
import { catchPraises } from '../praises'
import { CatchComments } from './CatchComments'
import { CatchDetailModel } from './CatchDetailModel'
import styles from './CatchDetailPage.module.css'
import { CatchInfo } from './CatchInfo'
import { CatchPhotos } from './CatchPhotos'
import { CommentComposer } from './CommentComposer'
import { ConditionsTable } from './ConditionsTable'
import { authorOf, type CatchDetail, dayOfWeather } from './catchDetail'
import { showCatchMenu } from './catchMenu'

export const CatchDetailPage = observer(({ id }: { id: string }) => {
  const model = usePageModel(life => new CatchDetailModel(life, id))
  // Take the catch from `shown`, not from `model.detail.value`: it has the author's unsent edit
  // laid over the answer. Reading it inside the observer redraws the page when either changes.
  const { shown } = model
  return (
    <Page
      title={shown ? <Author shown={shown} /> : '渔获详情'}
      className={shown && styles.authorBar}
      actions={shown && <AuthorActions model={model} shown={shown} />}
      footer={shown && <ActionBar model={model} shown={shown} />}
      onRefresh={model.loads.refresh}
      bare
    >
      <LoadView state={model.detail} retry={model.loads.refresh}>
        {() =>
          shown && (
            <>
              <CatchPhotos shown={shown} />
              <ChinaClockNote />
              <CardColumn>
                <CatchInfo shown={shown} isUnsent={model.edit !== undefined} />
                {shown.weather && <Conditions weather={shown.weather} day={dayOfWeather(shown)} />}
                <CatchComments model={model.comments} count={shown.commentNum} />
              </CardColumn>
            </>
          )
        }
      </LoadView>
      <CommentComposer model={model.comments} author={shown?.nickName} />
    </Page>
  )
})

/**
 * Needs no observer, as it reads nothing but its props. A catch without a name gets no letter for
 * the avatar and the words for an unnamed angler; the name 老王 gives the letter 老.
 */
const Author = ({ shown: { avatarUrl, nickName, isStaff } }: { shown: CatchDetail }) => (
  <span className={styles.author}>
    <Avatar className={styles.avatar} url={avatarUrl} fallback={nickName?.slice(0, 1)} />
    <PersonName name={nickName ?? '匿名钓友'} sign={isStaff && '客服'} />
  </span>
)

/**
 * `shown` is defined here: the page draws these parts only once there is a catch.
 */
interface ShownProps {
  model: CatchDetailModel
  shown: CatchDetail
}

const AuthorActions = ({ model, shown }: ShownProps) => (
  <>
    <FollowButton angler={authorOf(shown)} />
    <HeaderAction
      label="更多"
      onClick={() =>
        showCatchMenu(shown, {
          // Called without an argument, so what the user writes is about the catch itself and
          // answers nobody's comment. `leaveDeleted` below is handed over without its object and
          // must therefore stay bound to the model.
          comment: () => void model.comments.compose(),
          leaveDeleted: model.leaveDeleted,
        })
      }
    >
      <Ellipsis />
    </HeaderAction>
  </>
)

/**
 * Passes its props straight on to the table, so `weather` must exist; the page leaves the section
 * out where it is missing.
 */
const Conditions = (shown: ComponentProps<typeof ConditionsTable>) => (
  <section>
    <CardHeading
      title="捕获时指数"
      trailing={
        <>
          {shown.weather.source}
          <Help />
        </>
      }
    />
    <ConditionsTable {...shown} />
  </section>
)

const Help = () => (
  <button
    type="button"
    className={styles.help}
    aria-label="说明"
    onClick={() => push(articlePage, { articleId: helpArticles.catchPage })}
  >
    <CircleHelp />
  </button>
)

/**
 * An observer of its own, because `comments.total` is read here and changes as comments load. The
 * list's total goes before the number told with the catch: with 12 in `commentNum` the button says
 * 12, then 13 once the list tells 13. A total of 0 shows as 0, since `??` skips only what is
 * missing.
 */
const ActionBar = observer(({ model, shown }: ShownProps) => {
  // Wrapped so that the click event does not land in the `answered` parameter of `compose`.
  const compose = () => void model.comments.compose()
  return (
    <div className={styles.actionBar}>
      <button type="button" className={styles.prompt} onClick={compose}>
        <PencilLine />
        <span className={styles.promptText}>你长这么帅，说点好听的...</span>
      </button>
      <PraiseButton praises={catchPraises} thing={shown} onPraise={() => model.praise(shown)} />
      <button type="button" className={styles.comment} aria-label="评论" onClick={compose}>
        <MessageCircle />
        {model.comments.total ?? shown.commentNum ?? dash}
      </button>
    </div>
  )
})
