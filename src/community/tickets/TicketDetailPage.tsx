/*
 * Shows a ticket, its replies and a field for another reply. TicketDetailModel supplies the ticket
 * and the composer, and Conversation draws the ticket and its replies with the same TicketEntry. A
 * marker after the last reply makes the page scroll to its end.
 */
import { MessageSquareText } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { PillTag, SectionHeading, SoftCard, Spaced } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { ReplyComposer } from './ReplyComposer'
import { TicketDetailModel } from './TicketDetailModel'
import styles from './TicketDetailPage.module.css'
import { TicketEntry } from './TicketEntry'
import { type TicketRecord, ticketStatusText } from './ticketRecord'

/** One ticket with its conversation. */
export const TicketDetailPage = observer(({ ticketId }: { ticketId: string }) => {
  const model = usePageModel(life => new TicketDetailModel(life, ticketId))
  const { detail, composer } = model
  // The reply field waits for both the ticket and the draft, so nobody can answer a ticket that is
  // not on the screen yet.
  const footer = detail.value && composer.value && (
    <ReplyComposer composer={composer.value} submit={model.submitReply} />
  )
  return (
    <Page title="工单详情" footer={footer} onRefresh={detail.refresh}>
      <LoadView state={detail}>{ticket => <Conversation ticket={ticket} />}</LoadView>
    </Page>
  )
})

/**
 * The marker at the end has the number of replies as its key. When 3 replies become 4, React
 * replaces the element and calls showEnd again; a redraw with the same number keeps the element,
 * and the reader's place on the page with it.
 */
const Conversation = ({ ticket }: { ticket: TicketRecord }) => {
  const { id, status, replies } = ticket
  return (
    <>
      <p className={styles.state}>
        <PillTag>工单 {id && `#${id}`}</PillTag>
        <PillTag>{ticketStatusText(status)}</PillTag>
        <PillTag>回复 {replies.length}</PillTag>
      </p>
      <SectionHeading title="工单内容" subtitle="问题描述与附件" />
      <TicketEntry entry={ticket} />
      <SectionHeading title="回复记录" subtitle={`共 ${replies.length} 条`} />
      <Spaced>
        {replies.map(reply => (
          <TicketEntry key={reply.id} entry={reply} official={reply.isStaff} />
        ))}
        {replies.length === 0 && (
          <SoftCard className={styles.nothing}>
            <MessageSquareText />
            暂无回复，欢迎补充更多信息
          </SoftCard>
        )}
      </Spaced>
      {replies.length > 0 && <i key={replies.length} ref={showEnd} />}
    </>
  )
}

/** Scrolls to the latest answer, when the ticket opens and when another one comes. */
function showEnd(end: HTMLElement | null) {
  // React also calls this with null when the marker is removed; then there is no page to look up
  // and nothing scrolls.
  const page = end?.closest('main')
  page?.scrollTo({ top: page.scrollHeight })
}
