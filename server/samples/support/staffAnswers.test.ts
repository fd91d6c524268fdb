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

/** What the staff says to one entry after the other. */
function converse(ticket: Ticket, ...more: Ticket[]): string[] {
  const replies: Ticket[] = []
  return [ticket, ...more].map(said => {
    if (said !== ticket) replies.push(said)
    const answer = staffAnswer(ticket, replies, id => id === staff)
    replies.push(entry(answer, staff))
    return answer
  })
}

test('an answer takes up the words, gives each advice once, and promises nothing', () => {
  const answers = converse(
    entry('潮汐曲线和海边差很多！每天都这样', 2, ['a']),
    entry('潮汐还是不准'),
    entry('', 2, ['a', 'b']),
    entry('好了，谢谢'),
  )
  expect(answers[0]).toMatch(/^您好，您写的“潮汐曲线和海边差很多”和1张图片收到了。.*更近的潮汐观测站.*请写明/)
  expect(answers.slice(1)).toEqual([
    '您写的“潮汐还是不准”收到了。还想到什么，可以接着写在这里。',
    '2张图片收到了。还想到什么，可以接着写在这里。',
    '不客气，祝您多钓好鱼。以后遇到问题，可以再提交工单。',
  ])
  expect(converse(entry('闪退'))).toEqual([
    '您好，您写的“闪退”收到了。请写明是在哪个页面、点了什么之后出现的。',
  ])
  for (const answer of answers) expect(answer).not.toMatch(/我们会|尽快|稍后|将会/)
})
