import { unpublishedText } from '../catches/unpublished'
import { showInfo } from '../common/popups/dialogs'
import { toastRead } from '../common/popups/toast'
import { countThingsOf, thingsText } from '../objects/ownThings'
import { loginOf } from '../store/formerLogins'
import { accountOf } from '../store/recordOwner'
import { fetchGoneAccounts } from './api'

/**
 * A login has ended by itself, and another account has signed in: to the same user, who has chosen another way to sign
 * in, the map is suddenly empty. What is left of an account that is gone, is offered to him instead.
 */
export async function tellLeftBehind(owner: string) {
  const account = accountOf(owner)
  const gone = await fetchGoneAccounts([account]).catch(() => [])
  if (gone.length > 0) return
  const login = loginOf(account)
  const former = `之前的账号${login ? `（${login}）` : ''}`
  const things = thingsText(await countThingsOf(owner))
  const onMap = things && `这部手机上还有${former}的${things}，用那个账号重新登录就能看到。`
  const content = [onMap, await unpublishedText(owner)].filter(Boolean).join('\n')
  if (!content) return
  await toastRead()
  await showInfo('已切换账号', content)
}
