type Tag = [tag: string, words: RegExp]

/** What people look for in reviews, and the words by which they say it when these are all that they say. */
const praises: Tag[] = [
  ['鱼情好', /鱼情(?:好|不错|稳)|连竿|口(?:好|不错|顺)/],
  ['环境好', /环境(?:好|不错)|安静|(?:风景|景色)(?:好|美|不错)|阴凉/],
  ['水质好', /水质?(?:清|干净)|水质(?:好|不错)/],
  ['停车方便', /停车方便|好停车|车位(?:多|够)/],
  ['价格实惠', /(?:价格|东西)?(?:实惠|便宜|划算)|价格(?:公道|合理|不高|不贵)/],
  ['老板热情', /老板(?:热情|实在|耐心)/],
  ['饵料齐全', /(?:饵料?|货|型号)(?:齐|全|齐全)/],
  ['海鲜新鲜', /(?:海鲜|鱼|虾|鱼虾)(?:新鲜|鲜活)/],
  ['适合夜钓', /适合夜钓|夜钓(?:舒服|方便)/],
  ['新手友好', /适合新手|新手(?:友好|(?:能|可以)钓)/],
]

/** The same for what bothers them, whatever stands beside it. */
const complaints: Tag[] = [
  ['鱼口差', /没口|空军|(?<!门)口(?:差|轻|很慢|不好)|鱼情(?:差|一般|不好)/],
  ['水质差', /水(?:很|有点)?(?:浑|脏)|水质?不(?:清|干净|好)|水质差|蓝藻|异味/],
  ['停车难', /停车(?:难|不方便|要走)|不好停车|车位(?:少|不够|不多|紧张)/],
  ['价格偏高', /偏贵|不便宜|不划算|不实惠|价格偏?高/],
  ['人多', /(?<!一个)人[很太]?多|人比较多|挤/],
]

const anyOf = (tags: Tag[]) => tags.map(([, words]) => words.source).join('|')
const praiseAlone = new RegExp(`^(?:${anyOf(praises)})+$`)
const anyWords = new RegExp(`${anyOf(praises)}|${anyOf(complaints)}`, 'g')

/** "不过" and its like begin another statement, in which a "不" of the one before no longer counts. */
const statements = /[，。！；,!;\n]|但是?|不过|可是|就是/

/** They say how much, where or when, and turn no praise round. */
const fillers = /非常|特别|[很也都真挺还]|[这那][里边]|附近|周围|路边|门口|早晚|晚上/g

/** Beside a complaint they may turn it round, ask, wish, or tell of another place or time. */
const doubts =
  /不(?!错)|没|无|未|莫|勿|(?<!特)别|非(?!常)|吗|么|[？?]|才怪|假的|骗|说|想|要是|如果|希望|以为|以前|原来|本来|网上/

/** Without a tag where it isn't certain: a warning must never read as a recommendation. */
export function tagsIn(content: string): string[] {
  const said = content.split(statements)
  const praise = said
    .flatMap(statement => statement.split(/\s/))
    .map(statement => statement.replace(fillers, ''))
    .filter(statement => praiseAlone.test(statement))
  const complaint = said.filter(statement => !doubts.test(statement.replace(anyWords, '')))
  const tagsOf = (tags: Tag[], told: string[]) =>
    tags.flatMap(([tag, words]) => (told.some(each => words.test(each)) ? tag : []))
  return [...tagsOf(praises, praise), ...tagsOf(complaints, complaint)]
}
