/*
 * Loads one ticket with its replies, and beside it the draft of the user's own reply, both under
 * the ticket's id. The conversation is fetched again when new messages are reported, when the app
 * comes to the front and after a reply has gone out.
 */
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { onAppState } from '../../platform/appState'
import { fetchTicketDetail, findLastTicket } from '../api'
import { unreadMessages } from '../messages/unreadMessages'
import { TicketComposer } from './TicketComposer'
import type { TicketRecord } from './ticketRecord'

export class TicketDetailModel {
  readonly detail: LoadState<TicketRecord, string>
  /** The reply that the user writes. */
  readonly composer: LoadState<TicketComposer>

  constructor(life: PageLife, ticketId: string) {
    this.detail = new LoadState(life, (signal, id) => fetchTicketDetail(id, signal), {
      subject: ticketId,
      known: findLastTicket,
    })
    this.composer = new LoadState(life, (_, id) => TicketComposer.open(life, id), {
      subject: ticketId,
      lasting: true,
    })
    makeModel(this)
    unreadMessages.onNew(life, this.detail.renew)
    // What onAppState returns is handed to life.onEnd, which ties the listener to the life of the
    // page.
    life.onEnd(onAppState(inFront => inFront && this.detail.renew()))
  }

  async submitReply() {
    const composer = this.composer.value
    if (!composer?.draft.canSend) return
    // Unlike a new ticket, a reply may consist of photos alone.
    if (composer.isEmpty) return showToast('请填写回复内容')
    if (await composer.send('回复已提交')) void this.detail.renew()
  }
}
