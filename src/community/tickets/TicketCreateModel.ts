/*
 * Runs the form for a new ticket: its composer loads under the subject '0', and submit checks the
 * words, sends them and closes the page with true.
 */
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { appAndPhone } from '../../net/appInfo'
import { askToNotify } from '../askToNotify'
import { supportStaff } from '../supportStaff'
import { TicketComposer } from './TicketComposer'

export class TicketCreateModel {
  readonly composer: LoadState<TicketComposer>
  readonly staff: LoadState<boolean>

  constructor(private readonly life: PageLife) {
    this.composer = new LoadState(life, (_, id) => TicketComposer.open(life, id), {
      subject: '0',
      lasting: true,
    })
    this.staff = supportStaff(life)
    makeModel(this)
  }

  async submit() {
    const composer = this.composer.value
    if (!composer?.draft.canSend) return
    // Photos alone are not enough here: a new ticket needs words.
    if (composer.content.trim() === '') return showToast('请填写问题描述')
    // The phone is described in a callback because send calls it after the sign-in, so a refused
    // sign-in gathers nothing.
    if (!(await composer.send('工单提交成功', async () => JSON.stringify(await appAndPhone())))) return
    this.life.close(true)
    if (this.staff.value) await askToNotify()
  }
}
