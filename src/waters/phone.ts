import { anyRecord, type LooseRecord, text } from '../base/readers'
import { showActionSheet } from '../common/popups/dialogs'
import { showToast } from '../common/popups/toast'
import { launchExternalUrl } from '../platform/outsideApps'

/** One text that may hold several numbers; missing when the place names none. */
export function placePhoneText(detail: LooseRecord): string | undefined {
  const more = anyRecord(detail.addressInfo)
  const candidates = [detail.tel, detail.phone, detail.telephone, more?.tel, more?.phone]
  return candidates.map(text).find(each => each !== undefined)
}

export const phoneNumbersOf = (phoneText: string) =>
  phoneText
    .split(/[;；,，]/)
    .map(each => each.trim())
    .filter(each => each !== '')

/** Calls the number, or lets the user choose one of several. */
export async function callPhoneNumbers(phoneText: string): Promise<void> {
  const numbers = phoneNumbersOf(phoneText)
  const [first] = numbers
  if (!first) return showToast('电话号码无效')
  if (numbers.length === 1) return call(first)
  await showActionSheet(
    numbers.map(number => ({ label: number, onPressed: () => void call(number) })),
    { title: '选择电话' },
  )
}

async function call(number: string) {
  if (!(await launchExternalUrl(`tel:${number}`))) showToast('无法拨打电话')
}
