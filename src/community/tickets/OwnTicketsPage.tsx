/*
 * Lists what the user has sent in and opens the details of the one he taps. The list lives as long
 * as the page and loads page by page. It is renewed when the page shows again and when a push
 * message arrives, since either may mean a new status or reply.
 */
import { observer } from 'mobx-react-lite'
import { PillTag, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { PagedView } from '../../common/loading/loadStateViews'
import { PagedList } from '../../common/loading/PagedList'
import { usePageModel } from '../../common/PageLife'
import { formatMessageTime } from '../../common/timeAgo'
import { push } from '../../navigation/stack'
import { fetchOwnTickets, findLastOwnTickets } from '../api'
import { unreadMessages } from '../messages/unreadMessages'
import { ticketDetailPage } from '../pages'
import styles from './OwnTicketsPage.module.css'
import { type OwnTicket, ticketStatusText } from './ticketRecord'

/** Tickets and corrections that the user has sent, with what has become of each. */
export const OwnTicketsPage = observer(() => {
  const tickets = usePageModel(life => {
    // `findLastOwnTickets` is handed over beside the request itself, the same pairing the message
    // list uses.
    const list = new PagedList(life, fetchOwnTickets, findLastOwnTickets)
    life.onShownAgain(list.renew)
    // An arrival does not say what it is about, so each one renews the list, even if no ticket has
    // changed.
    unreadMessages.onNew(life, list.renew)
    return list
  })
  return (
    <Page title="我提交的" onRefresh={tickets.refresh}>
      <PagedView list={tickets} empty="还没有提交过工单或纠错">
        {ticket => <TicketCard key={ticket.id} ticket={ticket} />}
      </PagedView>
    </Page>
  )
})

/**
 * Tickets and corrections share this card and the same detail page; just the heading tells them
 * apart. Without a reply the last line is left out.
 */
const TicketCard = ({ ticket }: { ticket: OwnTicket }) => {
  const { id, isCorrection, status, content, createTime, lastReply } = ticket
  return (
    <SoftCard className={styles.ticket} onClick={() => push(ticketDetailPage, { ticketId: id })}>
      <span className={styles.head}>
        <strong>{isCorrection ? '纠错' : '工单'}</strong>
        <PillTag>{ticketStatusText(status)}</PillTag>
        <time>{formatMessageTime(createTime)}</time>
      </span>
      <span className={styles.content}>{content}</span>
      {lastReply && <span className={styles.reply}>{lastReply}</span>}
    </SoftCard>
  )
}
