/** Spines and other stings of which hands must keep off. */
export const stingWarning = '可能有毒刺，不要用手碰'

const stinging =
  /鳗[鲇鲶]|沙毛|坑[鲇鲶]|魟|鯆|^[蒲甫]鱼$|锅盖鱼|电鳐|黄貂|魔鬼鱼|鲼|[鬼虎毒]鲉|鬼虎鱼|石头鱼|石崇|蓑鲉|狮子鱼|火鸡鱼|老虎鱼|海蝎|海[鲇鲶]|金鼓|金钱鱼|倒吊|刺尾鱼|塘虱|塘角|胡子[鲇鲶]|蓝[环圈]|豹纹[章蛸]|^洋鱼$|海蛇|水母|海蜇|海胆|[刺棘]冠海星|海毛虫|芋螺|鸡心螺/

/** Of those without a page, which says it itself. Many of them are farmed, too. */
const protectedWarning = '野生的受国家保护，请立即放流'

const protectedNames =
  /(^|[^吻华])鲟|(^|[^匙])吻鲟|鳇|文昌鱼|海马|海龙|鲥|哲罗|虎嘉|细鳞[鲑鱼]|茴鱼|金线鲃|岩原?鲤|长薄鳅|圆口铜|水密子|北方铜鱼|鸽子鱼|扁吻鱼|新疆大头鱼|湟鱼|裸鲤|裂腹|^雅鱼$|大头鲤|鱇|抗浪鱼|多鳞白甲|赤鳞鱼|斑鳠|石爬|面瓜鱼|巨魾|唐鱼|鯮|拟鲇|红点鲑|马苏|大鲵|娃娃鱼|鲎|马蹄蟹|江[豚猪]|海豚|鲸|姥鲨|大白鲨|双髻鲨|锤头鲨|锦绣龙虾|海龟|乌龟|水龟|鼋|山瑞鳖|斑鳖|玳瑁(?!石?斑)|砗磲|鹦鹉螺|法螺/

/** For whoever gathers on the shore: cooking doesn't help. */
export const snailWarning = '不认识的螺不要吃，织纹螺可致命'

const deadlySnails = /织纹螺|小黄螺|海[丝蛳狮]螺|割香螺|麦螺|甲锥螺/

const eatingWarning = '可能有毒，不要吃'

/** Flesh, roe or all of them make people ill, cooked or not. */
const harmful = /^油鱼$|蛇鲭|玉梭鱼|油[追锥]|裸胸鳝|雀鳝|熟若蟹|爱洁蟹|^毒蟹$/

/** What a pufferfish does to whoever eats it. There is no page of it, which would be a fish to catch. */
export const pufferWarning = '河鲀有剧毒，煮熟也去不掉，误食会致命。不要吃，也不要送人'

/** Its names, as people search for it and markets call it; 马面鲀 and its kin are no pufferfish and may be eaten. */
const isPuffer = (name: string) =>
  /河\s*[豚鲀魨]|[东東]方[豚鲀魨]|(兔头|兔頭|腹刺|叉鼻|凹鼻|箱|斑刺|^刺)[鲀魨豚]|[鸡雞鷄][泡抱]|[气氣][泡包胀][鱼魚]|[气氣]鼓|[吹泡]泡[鱼魚]|吹肚|^乌[狼郎]|[廷艇挺][巴鲅鮁]|^[鲀魨豚][鱼魚]?$|^[花青刺]?[乖规規龟龜巴街]([鱼魚]|仔[鱼魚]?)$|^[腊蜡臘蠟][头頭][鱼魚]?$/.test(
    name.trim(),
  )

/** What to know first of a fish that somebody looks for by this name, also without a network. */
export function warningOfName(name: string): string | undefined {
  if (isPuffer(name)) return pufferWarning
  if (deadlySnails.test(name)) return snailWarning
  if (harmful.test(name)) return eatingWarning
  if (stinging.test(name)) return stingWarning
  return protectedNames.test(name) && !/养殖|人工/.test(name) ? protectedWarning : undefined
}
