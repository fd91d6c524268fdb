import type { Ticket } from '../../community/tickets'

/** What the app itself can do about a trouble that goes by these words. */
const advice: [words: RegExp, text: string][] = [
  [
    /轨迹|断点|锁屏/,
    '轨迹中断，多半是手机为了省电停掉了应用。开始记录的页面上有“优化后台稳定性”，请按里面的步骤设置一遍。',
  ],
  [/登录|验证码|短信/, '收不到验证码时，请先核对手机号，隔一分钟再点“获取验证码”。'],
  [
    /潮汐|潮时|涨潮|退潮|低潮|高潮|满潮|干潮/,
    '潮汐是观测站的预报，离站越远，时间差得越多。在地图上点“搜索”，输入地名，可以找到更近的潮汐观测站。',
  ],
  [
    /标记|文件夹|同步|备份|换手机/,
    '标记、测量和轨迹都在地图的“文件夹”里。在那里点“同步云端”，换了手机登录后再点“拉取云端”，就能找回来。',
  ],
  [/渔获/, '渔获只显示城市，是因为发布的钓友隐藏了位置。'],
  [/天气|预报|温度|风力|风向/, '天气是预报，越近的时间越准。出门前请再看一次最新的。'],
  [/定位|位置/, '定位不准时，请在手机的系统设置里允许Ostrelle使用精确位置，再到开阔的地方试试。'],
  [/地图|底图|卫星|图层/, '地图显示不对或太慢时，可以点地图上的“图层”换一种底图，看看是不是还这样。'],
]

const thanks = /谢|好了|解决了|可以了/

/** The staff's next words in a conversation. It says only what holds by itself, and leaves nothing to be done later. */
export function staffAnswer(
  ticket: Ticket,
  replies: readonly Ticket[],
  isStaff: (userId: number) => boolean,
) {
  const said = replies.filter(({ userId }) => isStaff(userId)).map(({ content }) => content)
  const { content, pictures } = replies.at(-1) ?? ticket
  const tip = advice.find(
    ([words, text]) => words.test(content) && !said.some(each => each.includes(text)),
  )?.[1]
  const received = receiptOf(content, pictures.length)
  if (said.length === 0) {
    return `您好，${received}${tip ?? ''}${tip ? '如果还是不行，' : ''}请写明是在哪个页面、点了什么之后出现的。`
  }
  if (tip) return received + tip
  if (thanks.test(content)) return '不客气，祝您多钓好鱼。以后遇到问题，可以再提交工单。'
  return `${received}还想到什么，可以接着写在这里。`
}

const longestQuote = 20

/** Takes up what was written, by its first words. */
function receiptOf(content: string, pictures: number): string {
  const [first = ''] = content.split(/[，。！？；,.!?;\n]/).filter(part => part.trim() !== '')
  const quote = first.length > longestQuote ? `${first.slice(0, longestQuote)}…` : first.trim()
  const attached = pictures > 0 ? `${pictures}张图片` : ''
  if (!quote) return `${attached || '您的留言'}收到了。`
  return `您写的“${quote}”${attached && `和${attached}`}收到了。`
}
