import { type Gcj02, latLon } from '../base/coordinates'
import { flat, listOrNone, optional, orElse, type RecordOf, record, text, yesNo } from '../base/readers'
import { catchChanges } from '../caught/catchChanges'
import { KeptQuestion } from '../common/loading/KeptQuestion'
import type { ListPage } from '../common/loading/PagedList'
import { readCaughtFish } from '../fish/fishEntries'
import { fetchData, fetchDone } from '../net/answer'
import { apiGet, apiRequest } from '../net/api'
import { isGone, isOffline } from '../net/errors'
import { serverNow } from '../net/serverClock'
import { forOwnServer } from '../platform/deployment'
import { logError } from '../platform/log'
import type { Fields } from '../shared/signature'
import { type AnsweredWords, type CatchComment, readCommentPage } from './detail/catchComment'
import { type CatchDetail, readCatchDetail } from './detail/catchDetail'
import type { CatchDraft } from './drafts/catchDraft'
import { forgetEdits } from './drafts/catchDrafts'
import { noteHidden, saidLately } from './drafts/hiddenLately'
import { type Audience, publishedCatch, readPublishedCatch } from './drafts/publishedCatch'

const details = new KeptQuestion('catch', text, readCatchDetail, 50)
/** The same answers, to be edited. */
const edited = new KeptQuestion('catch', text, readPublishedCatch, 50)

export const fetchCatchDetail = (id: string, signal: AbortSignal): Promise<CatchDetail> =>
  details.ask(id, apiGet('/v1/catch/getCatchDetail', { id }, { signal }), '渔获详情加载失败')

/** As the phone heard of it last. */
export const findLastDetail = details.known

export const praiseCatch = (catchId: string) => fetchDone(apiGet('/v1/catch/praise', { catchId }), '操作失败')

/** Publishes a catch, or changes the one that its "id" names. */
export async function saveCatch(fields: Fields, signal: AbortSignal) {
  await fetchDone(apiRequest('/v1/catch/save', fields, { signal }), '发布失败')
  if (fields.id) details.forget(String(fields.id))
  catchChanges.add()
}

/** As it stands on the server, to be edited. */
export async function fetchPublishedCatch(
  id: string,
  signal: AbortSignal,
  known?: Audience,
): Promise<CatchDraft> {
  const read = publishedCatch(known ?? (await saidLately(id)))
  return fetchData(apiGet('/v1/catch/getCatchDetail', { id }, { signal }), read, '加载失败，请重试')
}

/** The same as the phone heard of it last. Only what is changed then goes out, so it may be older. */
export const findPublishedCatch = edited.known

const recognised = {
  fish: flat(readCaughtFish),
  /** Only our own server says whether the photo leaves no doubt. */
  isClear: optional(yesNo),
}
/** A species that a photo may show. */
export type RecognisedFish = RecordOf<typeof recognised>

/** The likeliest first; empty for an unknown fish. */
export const recogniseCatch = (url: string, signal: AbortSignal): Promise<RecognisedFish[]> =>
  fetchData(
    apiRequest('/v1/catch/identifyFishUrl', { url }, { signal }),
    listOrNone(record(recognised)),
    '识别失败',
  )

/**
 * Whether the server clearly finds neither water within half a kilometre of a place, nor one where people fish. Fails when
 * the question may not have reached it.
 */
export const isFarFromWater = (place: Gcj02, signal: AbortSignal): Promise<boolean> =>
  fetchDone(apiGet('/v1/waterAreas/nearestCheck', latLon(place), { signal }), '').then(
    () => false,
    error => isGone(error) || (isOffline(error) && Promise.reject(error)),
  )

/** For a draft of which the phone doesn't know whether it has become a catch. Only our own server knows them. */
export async function withdrawCatch(draftId: string, signal: AbortSignal) {
  const draft = { catchId: '', optionId: '', draftId }
  await fetchDone(apiGet('/v1/catch/delete', draft, { signal }), '删除失败')
  catchChanges.add()
}

/** An administrator says why. */
export async function deleteCatch(catchId: string, optionId = ''): Promise<undefined> {
  await fetchDone(apiGet('/v1/catch/delete', { catchId, optionId }), '删除失败').catch(error => {
    // The answer to an earlier try may have been lost.
    if (!isGone(error)) throw error
  })
  details.forget(catchId)
  catchChanges.add()
  await noteHidden(catchId, { isShared: serverNow() })
  // The catch is deleted, whether or not the phone can store this.
  await forgetEdits(catchId).catch(error => logError('删除渔获草稿失败', error))
}

/** Gives the server's words for it. */
export const awardCatch = (id: string, optionId: string) =>
  fetchDone(apiGet('/v1/catch/award', { id, optionId }), '奖励失败')

/** 1: newest first, 0: oldest first. */
export type CommentOrder = 1 | 0

export const fetchComments = (
  catchId: string,
  orderBy: CommentOrder,
  currentPage: number,
  signal: AbortSignal,
): Promise<ListPage<CatchComment>> =>
  fetchData(
    apiGet('/v1/catch/commentPage', { currentPage, orderBy, pid: catchId, id: catchId }, { signal }),
    orElse(readCommentPage, { items: [], pages: 1 }),
    '加载评论失败',
  )

interface NewComment {
  catchId: string
  content: string
  /** Missing when it speaks of the catch. */
  answered?: AnsweredWords
  /** The same for each time that it is sent. */
  draftId: string
}

export async function sendComment({ catchId, content, answered, draftId }: NewComment, signal: AbortSignal) {
  const form = {
    content,
    catchId,
    pid: answered?.comment.id ?? '',
    remindUserId: answered?.by.usersId,
    remindUserNickname: answered?.by.nickname,
    ...forOwnServer({ draftId }),
  }
  await fetchDone(apiRequest('/v1/catch/saveComment', form, { signal }), '评论失败')
  catchChanges.add()
}

export const praiseComment = (catchId: string, id: string) =>
  fetchDone(apiGet('/v1/catch/praiseComment', { id, commentId: id, catchId }), '操作失败')
