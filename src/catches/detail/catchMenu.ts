/*
 * Offers what the user may do with a catch and carries it out. `catchActions` picks the labels by
 * who is signed in, and the label tapped finds its deed in `actions`. Deeds that need a reason or
 * a reward first fetch the options through `choose`; restrictions, and deletions without a reason,
 * ask for a confirmation. Calls that change something on the server end in `carryOut`, which
 * reports success or failure to the user.
 */
import { errorText } from '../../common/loading/LoadState'
import { showActionSheet } from '../../common/popups/dialogs'
import { showLoadingOverlay, showToast, whileBusy } from '../../common/popups/toast'
import { type Restriction, restrictAngler } from '../../community/anglers'
import { fetchOptions, type OptionList } from '../../community/userReports'
import { push } from '../../navigation/stack'
import { session } from '../../store/session'
import { awardCatch, deleteCatch } from '../api'
import { catchPublishPage } from '../pages'
import type { CatchDetail } from './catchDetail'

interface Page {
  comment: () => void
  leaveDeleted: () => void
}

/**
 * The keys are the very texts in the menu, so renaming one changes what the user reads, and
 * `catchActions` must follow.
 */
const actions = {
  回复: (_: CatchDetail, page: Page) => page.comment(),
  变脸回复: (_: CatchDetail, page: Page) => page.comment(),
  编辑: ({ id }: CatchDetail) => push(catchPublishPage, { catchId: id }),
  删除: (shown: CatchDetail, page: Page) => chooseDeletion(shown, page),
  奖励: (shown: CatchDetail) => chooseReward(shown),
  封禁: (shown: CatchDetail) => confirmRestriction(shown, '封禁'),
  禁言: (shown: CatchDetail) => confirmRestriction(shown, '禁言'),
}
type CatchAction = keyof typeof actions

/** What the user may do with a catch of this angler. */
export function catchActions(authorId: string | undefined): CatchAction[] {
  const { user } = session
  // Ownership goes before admin rights: an admin gets only editing and deleting on his own catch.
  // An empty id never counts as a match.
  if (user && user.id !== '' && user.id === authorId) return ['编辑', '删除']
  return user?.admin ? ['回复', '删除', '奖励', '变脸回复', '封禁', '禁言'] : ['回复']
}

export const showCatchMenu = (shown: CatchDetail, page: Page) =>
  showActionSheet(
    catchActions(shown.usersId).map(label => ({ label, onPressed: () => void actions[label](shown, page) })),
  )

/** Says how it ended, in the server's words where it has some. */
export async function carryOut(word: string, doing: Promise<string | undefined>): Promise<boolean> {
  // The request is already running when it arrives here as a promise; the overlay only covers the
  // wait.
  const hide = showLoadingOverlay(`${word}中...`)
  try {
    showToast((await doing) ?? `${word}成功`)
    // Failures are shown and turned into false instead of thrown, so callers need only look at the
    // result.
    return true
  } catch (error) {
    showToast(errorText(error, `${word}失败`))
    return false
  } finally {
    hide()
  }
}

async function chooseDeletion({ id, usersId }: CatchDetail, page: Page) {
  const remove = async (reason?: string) => {
    // The page closes only after the server has taken the deletion; after a failure the user stays
    // on the catch.
    if (await carryOut('删除', deleteCatch(id, reason))) page.leaveDeleted()
  }
  // An administrator gives a reason, unless the catch is his own.
  if (session.user?.admin && session.user.id !== usersId)
    return choose('deletionReasons', '删除', remove, true)
  const item = { label: '删除', isDestructive: true, onPressed: () => void remove() }
  await showActionSheet([item], { title: '提示', message: '确认删除吗？' })
}

const chooseReward = ({ id }: CatchDetail) =>
  choose('rewards', '奖励', reward => carryOut('奖励', awardCatch(id, reward)))

/**
 * Hands `onChosen` the option's id; the title is only for reading. What `onChosen` returns is not
 * awaited, so it has to report its own failures, as `carryOut` does.
 */
async function choose(
  list: OptionList,
  word: string,
  onChosen: (optionId: string) => unknown,
  isDestructive = false,
) {
  try {
    const options = await whileBusy('加载中...', signal => fetchOptions(list, word, signal))
    // No answer means that the wait was broken off, which needs no message; an empty list does get
    // one.
    if (!options) return
    if (options.length === 0) return showToast(`没有可用的${word}选项`)
    await showActionSheet(
      options.map(({ id, title }) => ({ label: title, isDestructive, onPressed: () => void onChosen(id) })),
    )
  } catch (error) {
    showToast(errorText(error, '加载失败'))
  }
}

/**
 * The restriction is both the value sent and the word in the messages: 禁言 asks 确认禁言用户「李」吗？ and
 * then shows 禁言中...
 */
function confirmRestriction({ usersId = '', nickName = '' }: CatchDetail, restriction: Restriction) {
  const restrict = () => void carryOut(restriction, restrictAngler(usersId, restriction))
  const item = { label: '确定', isDestructive: true, onPressed: restrict }
  return showActionSheet([item], { title: '提示', message: `确认${restriction}用户「${nickName}」吗？` })
}
