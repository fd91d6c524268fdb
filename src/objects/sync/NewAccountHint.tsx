import { useEffect, useState } from 'react'
import { loginOf } from '../../store/formerLogins'
import { accountOf, goneAccounts, recordOwner } from '../../store/recordOwner'
import { ownersHere } from '../../store/recordRows'
import { countThingsOf, thingsText } from '../ownThings'
import styles from './CloudButtons.module.css'

/** For whoever has a new telephone number, and so another account than he thinks. */
export function NewAccountHint() {
  const [others, setOthers] = useState<string[]>([])
  useEffect(() => {
    othersHere().then(setOthers, () => undefined)
  }, [])
  return (
    <p className={styles.hint}>
      这是新账号，云端还没有内容
      {others.map(other => (
        <span key={other} className={styles.line}>
          {other}
        </span>
      ))}
    </p>
  )
}

/** What other accounts have on this phone, and how they sign in. */
async function othersHere(): Promise<string[]> {
  const texts: string[] = []
  for (const owner of await ownersHere()) {
    const account = accountOf(owner)
    const login = loginOf(account)
    if (!login || owner === recordOwner() || goneAccounts().includes(account)) continue
    const things = thingsText(await countThingsOf(owner))
    if (things) texts.push(`这部手机上的${things}属于${login}，用它登录就能看到`)
  }
  return texts
}
