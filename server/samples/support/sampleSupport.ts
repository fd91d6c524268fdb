/*
 * Gives one person a past with the support: a year of seasonal notices as messages, and older
 * exchanges with the staff as tickets. All dates are counted back from `now`, so the history looks
 * equally recent whenever it is seeded. The notices have to be stored before the last step, which
 * delivers them and marks those older than seven days as read.
 */
import { dayMs, dayOf, hourMs, midnightOf } from '../../../src/base/chinaTime'
import type { Stores } from '../../stores'

interface Conversation {
  daysAgo: number
  closed?: true
  /** By turns: the user, the staff, the user … */
  said: string[]
}

/**
 * Both end with the staff's words, as `answer` in keepAnswering.ts leaves alone a ticket whose
 * last reply is the staff's.
 */
const conversations: Conversation[] = [
  {
    daysAgo: 74,
    closed: true,
    said: [
      '潮汐页写的低潮时间，和我在白城看到的差了二十多分钟，是哪里没设置好吗？',
      '您好，潮汐是观测站的预报，离站越远，时间差得越多。在地图上点“搜索”，输入“厦门”，再选离白城近的潮汐观测站看看。',
      '换了近的站就对上了，谢谢！',
      '不客气，祝您多钓好鱼。',
    ],
  },
  {
    daysAgo: 6,
    said: [
      '环岛路早钓那天记录的轨迹，锁屏以后断了一小段。',
      '您好，锁屏后断掉，多半是手机为了省电停掉了应用。开始记录的页面上有“优化后台稳定性”，请按里面的步骤设置一遍。',
      '都设置了，省电策略也改成无限制了。',
      '设置得对。下次记录时如果还断，可以接着写在这里，附上断开处的截图。',
    ],
  },
]

/** What holds every year on this day, as month and day. */
const notices: [month: number, day: number, title: string, content: string][] = [
  [1, 12, '寒潮来时先别出海', '冷空气到达后，风浪会在几小时内变大。请留意大风和寒潮预警，等风停稳了再去。'],
  [3, 10, '春季海雾多', '三四月海面常有平流雾，能见度可能很快变差。出海和上礁前，请留意当地气象部门的预警。'],
  [
    5,
    1,
    '福建海域进入伏季休渔',
    '福建海域5月1日12时至8月16日12时休渔，渔网、地笼和笼壶都不能用。钓具不在休渔范围内，一人一竿可以照常钓；保护区和海湾另有规定的，以当地公告为准。',
  ],
  [6, 5, '雷雨天请收竿', '碳素鱼竿会导电。听到雷声请马上收竿，离开水边、礁石和高压线。'],
  [7, 5, '台风季注意安全', '台风来之前，涌浪往往已经很大。请不要上礁、下滩，并以海事和应急部门的通知为准。'],
  [
    8,
    16,
    '福建海域陆续开渔',
    '8月16日12时休渔结束，渔船陆续出港。钓具一直不受休渔限制；港口附近船只增多，船钓和堤钓请注意避让。',
  ],
  [9, 22, '秋分前后潮差大', '大潮涨得比平时快。赶海请记好涨潮时间，提前往岸上走，不要等水到脚边。'],
  [11, 8, '东北季风期，礁钓先看浪', '入冬后东北风持续偏大，迎风的礁石浪高。请结伴出行，穿好救生衣和钉鞋。'],
  [12, 10, '冬季夜钓注意保暖', '海水变凉，落水后体力消耗很快。请穿好救生衣，不要独自夜钓。'],
]

/** The two older tickets of this person, and what the message centre has told him within a year. */
export function seedSupport({ tickets, messages }: Stores, userId: number, staffId: number, now: number) {
  const year = new Date(now).getFullYear()
  const yearly = notices
    .map(([month, day, title, content]) => {
      // One o'clock UTC is nine in the morning in China. If `now` is 1 June 2026, 1 May falls in
      // 2026 but 5 June in 2025, so no notice lies in the future.
      const time = (of: number) => Date.UTC(of, month - 1, day, 1)
      return { title, content, createdAt: time(year) < now ? time(year) : time(year - 1) }
    })
    .sort((a, b) => a.createdAt - b.createdAt)
  for (const notice of yearly) messages.add({ userId, ...notice })

  for (const { daysAgo, closed, said } of conversations) {
    // Eight in the evening; with 0.7 hours between turns, four entries stand at 20:00, 20:42,
    // 21:24 and 22:06.
    const start = midnightOf(dayOf(now - daysAgo * dayMs)) + 20 * hourMs
    let parentId: number | undefined
    said.forEach((content, turn) => {
      const id = tickets.add({
        parentId,
        content,
        createdAt: start + turn * 0.7 * hourMs,
        userId: turn % 2 === 0 ? userId : staffId,
      })
      // The first entry is the ticket itself; its id is kept, so every later turn becomes a reply
      // to it.
      parentId ??= id
    })
    if (closed) tickets.close(parentId!)
  }
  // His phone has shown them long ago.
  for (const { id, createdAt } of messages.deliverWaiting(userId))
    if (createdAt < now - 7 * dayMs) messages.markRead(userId, id)
}
