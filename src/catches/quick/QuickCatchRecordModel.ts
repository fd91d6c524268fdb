import { runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { errorText, LoadState } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { tellUnsaved } from '../../common/popups/attempt'
import { askQuestion } from '../../common/popups/dialogs'
import { showToast, whileBusy } from '../../common/popups/toast'
import { fetchArticle, reportGuideOpened } from '../../community/api'
import { helpArticles } from '../../community/pages'
import { appCamera, appGallery, choosePhotos } from '../../media/choosePhotos'
import type { PhotoInfo } from '../../media/photoInfo'
import { requireSignIn } from '../../navigation/requireSignIn'
import { tick } from '../../platform/haptics'
import { logError, logWarning } from '../../platform/log'
import { mostAtOnce } from '../publish/catchLimits'
import { cancelQuickCatch, fetchQuickCatches, saveQuickCatch } from './api'
import { CardEditor } from './CardEditor'
import { answered, cancelled, isPending, placeNameOf, type QuickCatch, saved } from './quickCatch'
import { addQuickCatches, forgetFinished, handOverAgain, openCards, quickCatches } from './quickCatches'

const pollPause = 1000

/** For a minute answers may leave a card out, as a server may not know it at once. Then it counts as lost. */
const mostMisses = 60_000 / pollPause

/** A conversation: the user hands photos over, the server says what it sees, and each becomes a catch or not. */
export class QuickCatchRecordModel {
  readonly guide: LoadState<{ content: string }>
  readonly editor: CardEditor
  private readonly polling = new OneAtATime()
  private readonly deciding = new OneAtATime()
  private readonly leaving = new OneAtATime()
  /** The hash of the first photo that was added last: the page scrolls there. */
  firstNew?: string
  /** The page closes with this, so that the one below it can show the new catches. */
  private hasSaved = false
  /** How many answers in a row have left out a card, by its hash. */
  private readonly misses = new Map<string, number>()

  constructor(
    private readonly life: PageLife,
    photos: readonly PhotoInfo[] = [],
  ) {
    this.guide = new LoadState(life, signal => fetchArticle(helpArticles.quickCatch, signal))
    this.editor = new CardEditor(life)
    makeModel<this, 'hasSaved' | 'misses'>(this, { hasSaved: false, misses: false })
    void reportGuideOpened()
    void this.begin(photos)
    life.every(pollPause, this.poll)
    life.onBack(() => {
      void this.leave()
      return true
    })
  }

  get cards(): readonly QuickCatch[] {
    return quickCatches.items
  }

  private async begin(photos: readonly PhotoInfo[]) {
    await forgetFinished().catch(error => logError('清理渔获卡片失败', error))
    await this.add(photos)
  }

  private async add(photos: readonly PhotoInfo[]) {
    try {
      const [first] = await addQuickCatches(photos)
      runInAction(() => {
        this.firstNew = first ?? this.firstNew
      })
    } catch (error) {
      showToast('保存失败')
      logError('保存渔获照片失败', error)
    }
  }

  async choosePhotos() {
    const photos: PhotoInfo[] = []
    const sources = { 拍照: appCamera, 从手机相册选择: appGallery }
    for await (const photo of choosePhotos(sources, mostAtOnce)) photos.push(photo)
    await this.add(photos)
  }

  /** Asks what has become of the photos that the server is looking at. */
  async poll() {
    const asked = this.cards.filter(card => isPending(card) && card.id)
    if (asked.length === 0) return
    await this.polling.run(async () => {
      try {
        const answers = await fetchQuickCatches(
          asked.map(({ id }) => id!),
          this.life.signal,
        )
        for (const card of asked)
          await this.enter(
            card,
            answers.find(({ id }) => id === card.id),
          )
      } catch (error) {
        if (this.life.open) logWarning('查询渔获识别结果失败', error)
      }
    })
  }

  private async enter(card: QuickCatch, answer: QuickCatch | undefined) {
    // The answer may come after another account has signed in.
    if (quickCatches.get(card.hash) !== card) return
    if (!answer) return this.miss(card)
    this.misses.delete(card.hash)
    if (isPending(answer)) return
    await quickCatches.put(answered(card, answer))
    tick()
  }

  private async miss(card: QuickCatch) {
    const misses = (this.misses.get(card.hash) ?? 0) + 1
    this.misses.set(card.hash, misses % mostMisses)
    if (misses === mostMisses) await handOverAgain(card)
  }

  tryAgain(card: QuickCatch) {
    this.keep({ ...card, failure: undefined }).catch(tellUnsaved)
  }

  async save(card: QuickCatch) {
    if (!placeNameOf(card)) return showToast('请先选择位置')
    if (!card.fishId) return showToast('请选择鱼种')
    await this.decide('入护失败', async () => {
      const answer = await whileBusy('保存中...', signal => saveQuickCatch(card, signal))
      if (!answer) return
      this.hasSaved = true
      await this.keep(saved(card, answer.catchRecordId))
      showToast(answer.award ?? '入护成功')
    })
  }

  async cancel(card: QuickCatch) {
    await this.decide('取消失败', async () => {
      if (card.id) await cancelQuickCatch(card.id)
      await this.keep(cancelled(card))
      showToast('已取消')
    })
  }

  private async decide(failed: string, action: () => Promise<void>) {
    await this.deciding.run(async () => {
      if (!(await requireSignIn({ life: this.life }))) return
      await action().catch(error => showToast(errorText(error, failed)))
    })
  }

  private keep = (card: QuickCatch) => quickCatches.put(card)

  async leave() {
    await this.leaving.run(async () => {
      const question = {
        title: '确认退出',
        content: '还有未完成渔获，确认退出吗？它们会留在手机上，可在“我的渔获”中继续。',
      }
      if (openCards().length > 0 && !(await askQuestion(question))) return
      this.life.close(this.hasSaved)
    })
  }
}
