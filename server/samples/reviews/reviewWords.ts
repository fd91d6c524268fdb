import { ground, market, shop } from './businessWords'
import {
  bay,
  bayBank,
  drinkingWater,
  island,
  parkLake,
  reservoir,
  reservoirBank,
  river,
  riverBank,
  seaside,
} from './shoreWords'

/** What is worth saying about a place of each kind. */
export const subjects = {
  seaside,
  island,
  bay,
  bayBank,
  reservoir,
  reservoirBank,
  river,
  riverBank,
  parkLake,
  drinkingWater,
  ground,
  shop,
  market,
}

/** How a review may end, by its stars. */
export const endings: Record<number, string[]> = {
  1: ['不会再来了', '白跑一趟', '别来', '差评', '时间都浪费了', '劝大家换个地方'],
  2: ['有点失望', '期待太高了', '没有传说中那么好', '短时间不会再来', '看看以后会不会改进', '凑合吧'],
  3: ['中规中矩', '离得近可以来', '看运气', '有好有坏吧', '不算差', '各人看法不同，自己来试试'],
  4: ['总体满意', '下次还来', '还不错', '值得来一趟', '比想的好', '给四星，留点进步空间', '会推荐给朋友'],
  5: [
    '推荐',
    '会常来',
    '值得专门跑一趟',
    '没什么可挑的',
    '已经来过好几次了',
    '五星没话说',
    '下周末还来',
    '带朋友来也都说好',
  ],
}
