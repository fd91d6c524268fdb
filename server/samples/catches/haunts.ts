/** What lives in a kind of water, by how common it is there. */
const waters = {
  pond: { 101: 5, 102: 3, 103: 2, 104: 2, 105: 4, 109: 1, 112: 1, 113: 1, 114: 0.5 },
  lurePond: { 204: 5, 203: 2, 201: 3 },
  reservoir: {
    101: 4,
    102: 2,
    103: 2,
    104: 2,
    105: 2,
    107: 1,
    108: 1,
    109: 1,
    110: 0.5,
    111: 1,
    112: 2,
    113: 1,
    115: 2,
    116: 0.5,
    201: 3,
    202: 2,
    203: 1,
    204: 2,
    207: 0.1,
  },
  /** A bay behind a dam, half salt. */
  lagoon: { 101: 3, 102: 2, 105: 4, 302: 2, 303: 2, 310: 4 },
  river: { 101: 3, 102: 2, 104: 2, 105: 2, 106: 3, 108: 2, 111: 1, 112: 2, 201: 3, 206: 1, 208: 1 },
  stream: { 101: 3, 105: 2, 108: 1, 202: 1, 205: 5, 206: 2 },
  shore: { 301: 5, 302: 3, 303: 4, 304: 3, 305: 1, 310: 3, 313: 1, 319: 3, 320: 2 },
  cape: { 301: 3, 302: 2, 304: 4, 305: 2, 306: 2, 309: 2, 311: 0.3, 320: 2, 322: 1 },
  /** From a boat. */
  deep: { 304: 2, 305: 2, 306: 4, 307: 2, 308: 3, 309: 2, 314: 0.3, 316: 4, 317: 2, 318: 3, 321: 3, 322: 1 },
} as const

export interface Haunt {
  place: string
  water: keyof typeof waters
}

export const speciesIn = ({ water }: Haunt): { id: string; commonness: number }[] =>
  Object.entries(waters[water]).map(([id, commonness]) => ({ id, commonness }))

const at = (water: Haunt['water'], ...places: string[]): Haunt[] => places.map(place => ({ place, water }))

/** Where each of the anglers goes, by his id: most often to the first. */
export const haunts: Record<number, Haunt[]> = {
  10001: [...at('shore', '白城礁石'), ...at('reservoir', '坂头水库'), ...at('shore', '五缘湾桥下')],
  10002: [...at('shore', '胡里山炮台礁石', '太阳湾', '观音山北堤')],
  10003: [...at('lagoon', '园博苑北岸', '杏林湾东岸栈道'), ...at('shore', '鳌园海堤')],
  10004: [
    ...at('reservoir', '坂头水库东湾'),
    ...at('lurePond', '五缘湾路亚基地'),
    ...at('lagoon', '后溪入湾口'),
  ],
  10005: [...at('lagoon', '东坑湾海堤内侧', '东坑湾西岸'), ...at('shore', '欧厝海滩', '刘五店码头')],
  10006: [...at('shore', '大嶝阳塘堤', '小嶝码头', '澳头渔港外堤')],
  10007: [...at('river', '江东桥下', '郭坑江滩', '战备大桥下'), ...at('pond', '角美龙池钓场')],
  10008: [...at('cape', '镇海角断崖', '浯屿南礁'), ...at('deep', '南碇岛')],
  10009: [...at('deep', '崇武古城外礁石'), ...at('shore', '祥芝港外堤', '梅林码头')],
  10010: [...at('river', '金鸡桥闸', '石砻溪滩'), ...at('cape', '围头角'), ...at('shore', '深沪湾防波堤')],
  10011: [...at('cape', '围头角', '崇武古城外礁石', '镇海角断崖')],
  10012: [...at('shore', '演武大桥观景台', '高崎渔港外堤', '曾厝垵海堤')],
  10013: [...at('shore', '嵩屿码头长堤', '双鱼岛外堤'), ...at('cape', '浯屿南礁')],
  10014: [...at('lagoon', '马銮湾北岸', '鼎美湾尾'), ...at('pond', '锦园黑坑', '金山湖休闲钓场')],
  10015: [...at('lagoon', '集杏海堤内侧', '后溪入湾口'), ...at('pond', '双岭生态垂钓园')],
  10016: [
    ...at('reservoir', '竹坝水库', '竹坝水库大坝', '坂头水库大坝'),
    ...at('stream', '五显东溪坝', '同安西溪公园'),
  ],
}

/** For a place that is not among his haunts, such as that of a report: by what he was after. */
export const otherHaunt = (place: string, speciesId: string): Haunt =>
  Object.values(haunts)
    .flat()
    .find(haunt => haunt.place === place) ?? { place, water: speciesId < '300' ? 'reservoir' : 'shore' }
