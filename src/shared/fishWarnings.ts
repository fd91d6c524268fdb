/** What a pufferfish does to whoever eats it. There is no page of it, which would be a fish to catch. */
export const pufferWarning = '河鲀有剧毒，煮熟也去不掉，误食会致命。不要吃，也不要送人'

/** Its names, as people search for it and markets call it; 马面鲀 and its kin are no pufferfish and may be eaten. */
export const isPuffer = (name: string) =>
  /河\s*[豚鲀魨]|[东東]方[豚鲀魨]|(兔头|兔頭|腹刺|叉鼻|凹鼻)[鲀魨]|[鸡雞鷄][泡抱]|[气氣]泡[鱼魚]|[气氣]鼓|泡泡[鱼魚]|吹肚|[廷艇挺][巴鲅鮁]|^[鲀魨豚][鱼魚]?$|^[乖规規龟龜][鱼魚]$|^[腊蜡臘蠟][头頭][鱼魚]?$/.test(
    name.trim(),
  )
