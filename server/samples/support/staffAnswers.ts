import type { Ticket } from '../../community/tickets'

/** What the app itself can do about a trouble. Whoever only names the thing may ask something else. */
const advice: [thing: RegExp, trouble: RegExp, text: string][] = [
  [
    /轨迹|记录|锁屏/,
    /断|缺|停|直线/,
    '轨迹中断，多半是手机为了省电停掉了应用。开始记录的页面上有“优化后台稳定性”，请按里面的步骤设置一遍。',
  ],
  [
    /登录|验证码|短信/,
    /不了|不上|不到|没有?收到|失败/,
    '收不到验证码时，请先核对手机号，隔一分钟再点“获取验证码”。',
  ],
  [
    /潮汐|潮时|涨潮|退潮|低潮|高潮|满潮|干潮/,
    /不准|不对|不符|差|早|晚/,
    '潮汐是观测站的预报，离站越远，时间差得越多。在地图上点“搜索”，输入地名，可以找到更近的潮汐观测站。',
  ],
  [
    /标记|文件夹|轨迹|换手机/,
    /不见|没了|没有了|丢|找不到|找回|同步/,
    '标记、测量和轨迹都在地图的“文件夹”里。在那里点“同步云端”，换了手机登录后再点“拉取云端”，就能找回来。',
  ],
  [/渔获/, /只(显示|有|写).*(城市|市)/, '渔获只显示城市，是因为发布的钓友隐藏了位置。'],
  [/天气|预报|温度|风力|风向/, /不准|不对|不符/, '天气是预报，越近的时间越准。出门前请再看一次最新的。'],
  [
    /定位|我的位置|蓝点/,
    /不准|不对|偏|漂|不动|失败|不了/,
    '定位不准时，请在手机的系统设置里允许Ostrelle使用精确位置，再到开阔的地方试试。',
  ],
  [
    /地图|底图|卫星图/,
    /太?慢|空白|模糊|加载|不出来|不显示/,
    '地图显示不对或太慢时，可以点地图上的“图层”换一种底图，看看是不是还这样。',
  ],
]

const isTrouble = /闪退|卡死|卡住|打不开|没反应|黑屏|白屏|报错/
const whichPage = '请写明是在哪个页面、点了什么之后出现的。'

/** And nothing else. */
const thanks = /^[^?？但还]*(谢|好了|解决了|可以了)[^?？但还]*$/

interface Answer {
  content: string
  /** An answer that fits by its words alone is worse than none: somebody has to read it. */
  isHandedOver?: boolean
}

const handedOver = '已转给工作人员。'

/** The staff's next words in a conversation; none while it waits for somebody else. */
export function staffAnswer(ticket: Ticket, replies: readonly Ticket[]): Answer | undefined {
  const said = replies.filter(({ userId }) => userId !== ticket.userId).map(({ content }) => content)
  const { content, pictures } = replies.at(-1) ?? ticket
  const isNew = (text: string) => !said.some(each => each.includes(text))
  const tip = advice.find(
    ([thing, trouble, text]) => thing.test(content) && trouble.test(content) && isNew(text),
  )?.[2]
  const received = `${said.length === 0 ? '您好，' : ''}${receiptOf(content, pictures.length)}`
  if (tip) return { content: `${received}${tip}如果还是不行，请接着写在这里。` }
  if (said.length > 0 && thanks.test(content))
    return { content: '不客气，祝您多钓好鱼。以后遇到问题，可以再提交工单。' }
  if (isTrouble.test(content) && isNew(whichPage)) return { content: received + whichPage }
  if (said.at(-1)?.endsWith(handedOver)) return undefined
  return { content: received + handedOver, isHandedOver: true }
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
