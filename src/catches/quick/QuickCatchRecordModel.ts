import { runInAction } from 'mobx'
import { dayOf } from '../../base/chinaTime'
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { tellUnsaved } from '../../common/popups/attempt'
import { askQuestion } from '../../common/popups/dialogs'
import { showToast, whileBusy } from '../../common/popups/toast'
import { fetchArticle, reportGuideOpened } from '../../community/api'
import { helpArticles } from '../../community/pages'
import { choosePhotos } from '../../media/choosePhotos'
import type { PhotoInfo } from '../../media/photoInfo'
import { requireSignIn } from '../../navigation/requireSignIn'
import { tick } from '../../platform/haptics'
import { logError, logWarning } from '../../platform/log'
import { mostAtOnce } from '../../shared/formLimits'
import { askToRemove } from '../drafts/askToRemove'
import { answered, type CardAnswer } from '../drafts/cardAnswer'
import { fetchCards } from '../drafts/cardApi'
import { type CatchDraft, isWaiting } from '../drafts/catchDraft'
import {
  catchDrafts,
  changeDraft,
  isFinished,
  isToldOf,
  loseCard,
  quickCards,
  retryDraft,
  rewriteDraft,
  withdrawDraft,
} from '../drafts/catchDrafts'
import { choosePlace } from '../drafts/choosePlace'
import { mayShowPlace } from '../drafts/mayShowPlace'
import { mayShowStamps, tellingPhotos } from '../drafts/mayShowStamps'
import { Publishing } from '../drafts/Publishing'
import { photoSources } from '../drafts/photoSources'
import { CardEditor } from './CardEditor'
import { addCards, forgetFinished } from './cards'

const pollPause = 1000

/** For a minute answers may leave a card out, as a server may not know it at once. Then it counts as lost. */
const mostMisses = 60_000 / pollPause

const isOpen = (draft: CatchDraft) => !isFinished(draft) && !isWaiting(draft) && draft.why === undefined

const alsoShown = (count: number) => ({
  title: '其他照片的位置也公开吗？',
  content: `同一天还有${count}张照片的位置是隐藏的。`,
  confirm: '也公开',
  cancel: '保持隐藏',
})

/** A conversation: the user hands photos over, the server says what it sees, and each becomes a catch or not. */
export class QuickCatchRecordModel {
  readonly guide: LoadState<{ content: string }>
  readonly editor: CardEditor
  private readonly publishing: Publishing
  private readonly polling = new OneAtATime()
  private readonly saving = new OneAtATime()
  private readonly leaving = new OneAtATime()
  /** Of the first card that was added last: the page scrolls there. */
  firstNew?: string
  /** The page closes with this, so that the one below it can show the new catches. */
  private hasSaved = false
  /** Cards whose stamp may tell their place. */
  private readonly mayTell = new Set<string>()
  /** How many answers in a row have left out a card, by its id. */
  private readonly misses = new Map<string, number>()

  constructor(
    private readonly life: PageLife,
    photos: readonly PhotoInfo[] = [],
  ) {
    this.guide = new LoadState(life, signal => fetchArticle(helpArticles.quickCatch, signal))
    this.editor = new CardEditor(life)
    this.publishing = new Publishing(life)
    makeModel<this, 'hasSaved' | 'mayTell' | 'misses'>(this, {
      hasSaved: false,
      mayTell: false,
      misses: false,
    })
    void reportGuideOpened()
    void this.begin(photos)
    life.every(pollPause, this.poll)
    life.leaveBy(this.leave)
  }

  get cards(): readonly CatchDraft[] {
    return quickCards()
  }

  private async begin(photos: readonly PhotoInfo[]) {
    await forgetFinished().catch(error => logError('清理渔获卡片失败', error))
    await this.add(photos)
  }

  /** Gives whether there is a new card. */
  private async add(photos: readonly PhotoInfo[], entered?: CatchDraft): Promise<boolean> {
    try {
      const first = await addCards(photos, entered)
      runInAction(() => {
        this.firstNew = first ?? this.firstNew
      })
      return first !== undefined
    } catch (error) {
      tellUnsaved(error)
      logError('保存渔获照片失败', error)
      return false
    }
  }

  async choosePhotos() {
    const photos: PhotoInfo[] = []
    for await (const photo of choosePhotos(photoSources, mostAtOnce)) photos.push(photo)
    await this.add(photos)
  }

  /** Asks what has become of the photos that the server is looking at. */
  async poll() {
    const ids = this.cards.flatMap(draft => (isOpen(draft) && !draft.card!.isNamed && draft.card!.id) || [])
    if (ids.length === 0) return
    await this.polling.run(async () => {
      try {
        const answers = await fetchCards(ids, this.life.signal)
        for (const id of ids)
          await this.enter(
            id,
            answers.find(({ card }) => card.id === id),
          )
      } catch (error) {
        if (this.life.open) logWarning('查询渔获识别结果失败', error)
      }
    })
  }

  private async enter(id: string, answer?: CardAnswer) {
    // The answer may come after another account has signed in.
    const draft = this.cards.find(({ card }) => card!.id === id)
    if (!draft) return
    if (!answer) return this.miss(draft)
    this.misses.delete(id)
    if (!answer.card.isNamed) return
    await rewriteDraft(draft.id, present => answered(present, answer))
    tick()
  }

  private async miss(draft: CatchDraft) {
    const id = draft.card!.id!
    const misses = (this.misses.get(id) ?? 0) + 1
    this.misses.set(id, misses)
    if (misses === mostMisses) await loseCard(draft)
  }

  tryAgain(draft: CatchDraft) {
    retryDraft(draft).catch(tellUnsaved)
  }

  /** Photos of the same day that tell no place get it, too. Others see theirs only if the user says so. */
  async choosePlace(draft: CatchDraft) {
    const { place: former, showLocation: wasShown } = draft
    if (!(await choosePlace(draft, { source: 'chatCreate', ...former, showLocation: wasShown }))) return
    const { place, fishTime = 0, showLocation } = catchDrafts.get(draft.id) ?? draft
    const ofSameDay = () =>
      this.cards.filter(
        other => other.id !== draft.id && isOpen(other) && dayOf(other.fishTime ?? 0) === dayOf(fishTime),
      )
    const lost = former ? [] : ofSameDay().filter(other => !other.place)
    for (const other of lost) await changeDraft(other, { place, showLocation: false })
    if (lost.length > 0) showToast(`同一天的另外${lost.length}张照片也用了这个位置`)
    if (wasShown || !showLocation) return
    const hidden = () => ofSameDay().filter(other => other.place && !other.showLocation)
    const count = hidden().length
    if (count > 0 && (await askQuestion(alsoShown(count))))
      for (const other of hidden()) await changeDraft(other, { showLocation: true })
  }

  async save(draft: CatchDraft) {
    if (!draft.place) return showToast('请先选择位置')
    if (!draft.fish) return showToast('请选择鱼种')
    if (!(await mayShowPlace(draft, this.life.signal))) return
    const asked = catchDrafts.get(draft.id) ?? draft
    if (!(await this.mayShowStamps(asked))) return
    await this.saving.run(async () => {
      if (!(await requireSignIn({ life: this.life }))) return
      const publish = (signal: AbortSignal) => this.publishing.run(draft, signal)
      const left = await whileBusy('保存中...', publish).catch(tellUnsaved)
      if (left?.end === 'published') this.hasSaved = true
    })
  }

  /** One question for all photos that bear a stamp by now. */
  private async mayShowStamps(draft: CatchDraft): Promise<boolean> {
    const isAsked = (each: CatchDraft) =>
      !isFinished(each) && !this.mayTell.has(each.id) && tellingPhotos(each).length > 0
    const asked = this.cards.filter(isAsked)
    if (!asked.some(({ id }) => id === draft.id)) return true
    if (!(await mayShowStamps(draft, () => this.exchange(draft), asked.length - 1))) return false
    for (const { id } of asked) this.mayTell.add(id)
    return true
  }

  /** Another photo takes over what was entered, and only then the card goes. */
  private async exchange(draft: CatchDraft) {
    for await (const photo of choosePhotos(photoSources, 1))
      if (await this.add([photo], draft)) await withdrawDraft(draft).catch(tellUnsaved)
  }

  async cancel(draft: CatchDraft) {
    const isSilent = isToldOf(draft)
    // Where the server has heard of the card, it says what has become of it.
    if ((await askToRemove(draft)) && !isSilent) showToast('已取消')
  }

  async leave() {
    await this.leaving.run(async () => {
      const question = {
        title: '确认退出',
        content: '还有未完成渔获，确认退出吗？它们会留在手机上，可在“我的渔获”中继续。',
      }
      const isLeft = this.cards.some(card => !isFinished(card) && !isWaiting(card))
      if (isLeft && !(await askQuestion(question))) return
      this.life.close(this.hasSaved)
    })
  }
}
