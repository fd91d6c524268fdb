/*
 * Holds the state behind the message list: the loaded pages, and the marking of one message or all
 * as read. The list and the shared unread count come from separate requests, so they are renewed
 * together. Marking goes to the server first; after its answer the loaded rows and the count are
 * changed here, without loading again.
 */
import { makeModel } from '../../base/model'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { PagedList } from '../../common/loading/PagedList'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { pushRoute } from '../../navigation/stack'
import { onAppState } from '../../platform/appState'
import { fetchMessagePage, findLastMessagePage, markMessageRead } from '../api'
import { isUnread, type MessageItem, ticketIdOf } from './messageItem'
import { unreadMessages } from './unreadMessages'

const asRead = (message: MessageItem): MessageItem => ({ ...message, status: 1 })

export class MessageCenterModel {
  readonly messages: PagedList<MessageItem>
  readonly markingAll = new OneAtATime()

  constructor(life: PageLife) {
    this.messages = new PagedList(life, fetchMessagePage, findLastMessagePage)
    makeModel(this)
    void unreadMessages.renew()
    life.onShownAgain(this.renew)
    life.onEnd(onAppState(inFront => inFront && this.renew()))
    // Only the list is renewed here, since `tellOfNew` already renews the count at each arrival.
    unreadMessages.onNew(life, this.messages.renew)
  }

  async refresh() {
    await Promise.all([this.messages.refresh(), unreadMessages.renew()])
  }

  private renew() {
    void this.messages.renew()
    void unreadMessages.renew()
  }

  /** Opens the message's ticket at once, and tells the server meanwhile that the message has been read. */
  openMessage(message: MessageItem) {
    void this.markRead(message)
    const ticketId = ticketIdOf(message)
    if (ticketId) void pushRoute(`/ticket/detail?id=${encodeURIComponent(ticketId)}`)
  }

  private async markRead({ id, status }: MessageItem) {
    // A message that is read already costs no request and must not lower the count again.
    if (!isUnread({ status })) return
    try {
      await markMessageRead(id)
    } catch {
      // It stays unread, and the next tap tries again.
      return
    }
    // The row is looked up anew because the list may have changed during the request. Two quick
    // taps both send one, but the second finds no unread row and stops, so a count of 2 falls to 1
    // and not to 0.
    const isIt = (each: MessageItem) => each.id === id && isUnread(each)
    // A second tap or a refresh may have been quicker.
    if (!this.messages.items.some(isIt)) return
    this.messages.change(isIt, asRead)
    unreadMessages.readOne()
  }

  async markAllRead() {
    await this.markingAll.run(async () => {
      // The ids are taken before the request: a message that arrives while it runs was not among
      // them and keeps its unread look.
      const shown = new Set(this.messages.items.map(({ id }) => id))
      try {
        await markMessageRead()
      } catch (error) {
        return showToast(errorText(error, '标记消息已读失败'))
      }
      this.messages.change(({ id }) => shown.has(id), asRead)
      unreadMessages.readAll()
      showToast('已全部标记为已读')
    })
  }
}
