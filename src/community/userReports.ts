import { listOf, orElse, record, text, textOrEmpty } from '../base/readers'
import { fetchData, fetchDone } from '../net/answer'
import { apiGet, apiRequest } from '../net/api'
import { forOwnServer } from '../platform/deployment'

/** What is wrong with the app's data, in the user's words. */
interface UserReport {
  /** 5: a species, 7: a place. */
  type: 5 | 7
  title: string
  note: string
  /** Id of what the report is about. */
  sid: string
  /** What the user chose; 1 where there is nothing to choose. */
  options: string | number
  subType?: string | number
  attach?: string
  attach1?: string
  attach2?: string
  /** Addresses of uploaded pictures. */
  pictures?: readonly string[]
  /** The same for each time that this report is sent. */
  draftId: string
}

export const sendReport = ({ pictures, draftId, ...fields }: UserReport) =>
  fetchDone(
    apiRequest('/v1/report', { ...fields, picList: pictures?.join(','), ...forOwnServer({ draftId }) }),
    '提交失败，请稍后重试',
  )

const optionLists = { deletionReasons: 1, rewards: 2 }
export type OptionList = keyof typeof optionLists

interface Option {
  id: string
  title: string
}

/** What an administrator can choose from. */
export const fetchOptions = (
  list: OptionList,
  usualTitle: string,
  signal: AbortSignal,
): Promise<Option[]> => {
  const readOption = record({ id: textOrEmpty, title: orElse(text, usualTitle) })
  const answer = apiGet('/v1/plaza/optionList', { type: optionLists[list] }, { signal })
  return fetchData(answer, orElse(listOf(readOption), []), '加载失败')
}
