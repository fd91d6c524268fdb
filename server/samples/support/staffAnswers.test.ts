/*
 * Plays conversations against `staffAnswer`, which keeps no state: what it says depends on the
 * ticket and the replies so far, so the helper has to feed its own answers back to it.
 */
import { expect, test } from 'vitest'
import type { Ticket } from '../../community/tickets'
import { staffAnswer } from './staffAnswers'

const staff = 1
const entry = (content: string, userId = 2, pictures: string[] = []): Ticket => ({
  id: 1,
  status: 0,
  isCorrection: false,
  createdAt: 0,
  content,
  userId,
  pictures,
})

/** What the staff says to one entry after the other, if anything. */
function converse(ticket: Ticket, ...more: Ticket[]): string[] {
  const replies: Ticket[] = []
  return [ticket, ...more].map(said => {
    // The ticket is no reply to itself; with no replies, `staffAnswer` reads the ticket's own
    // words.
    if (said !== ticket) replies.push(said)
    const content = staffAnswer(ticket, replies)?.content ?? ''
    if (content) replies.push(entry(content, staff))
    return content
  })
}

test('an answer takes up the words, gives each advice once, and promises nothing', () => {
  // The second entry matches the tide advice again, but that was given, so it is handed over.
  // After that the pictures get silence, while thanks are still answered.
  const answers = converse(
    entry('潮汐曲线和海边差很多！每天都这样', 2, ['a']),
    entry('潮汐还是不准'),
    entry('', 2, ['a', 'b']),
    entry('好了，谢谢'),
  )
  expect(answers[0]).toMatch(/^您好，您写的“潮汐曲线和海边差很多”和1张图片收到了。.*更近的潮汐观测站/)
  expect(answers.slice(1)).toEqual([
    '您写的“潮汐还是不准”收到了。已转给工作人员。',
    '',
    '不客气，祝您多钓好鱼。以后遇到问题，可以再提交工单。',
  ])
  expect(converse(entry('闪退'))).toEqual([
    '您好，您写的“闪退”收到了。请写明是在哪个页面、点了什么之后出现的。',
  ])
  for (const answer of answers) expect(answer).not.toMatch(/我们会|尽快|稍后|将会/)
})

// The last one matches `thanks`, too, but that counts only once the staff has spoken.
test.each([
  '位置也标错了',
  '东湖哪里可以钓鱼？要办证吗？',
  '地图上少了一家渔具店',
  '建议天气页加上浪高',
  '我的渔获被人删了',
  '谢谢你们，想问一下怎么成为管理员',
])('somebody has to read what no advice is meant for: %s', content => {
  expect(staffAnswer(entry(content), [])).toEqual({
    content: expect.stringMatching(/收到了。已转给工作人员。$/),
    isHandedOver: true,
  })
})
