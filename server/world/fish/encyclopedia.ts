/** What a species' page tells; whatever is not known for certain is left out. */
export interface Article {
  order: string
  family: string
  /** What anglers call it, the most usual first. */
  localNames: readonly string[]
  /** Centimetres and kilograms of the largest that was measured. */
  longest?: number
  heaviest?: number
}

const [carps, catfish, perches, scorpionfish] = ['鲤形目', '鲇形目', '鲈形目', '鲉形目']

/** By the species' id. */
const articles: Record<string, Article> = {
  '101': { order: carps, family: '鲤科', localNames: ['鲫瓜子', '喜头', '鲫壳'], longest: 48, heaviest: 3 },
  '102': { order: carps, family: '鲤科', localNames: ['鲤拐子'], longest: 120, heaviest: 40.1 },
  '103': { order: carps, family: '鲤科', localNames: ['鲩鱼', '草鲩', '白鲩'], longest: 150, heaviest: 45 },
  '104': { order: carps, family: '鲤科', localNames: ['武昌鱼', '团头鲂'] },
  '105': { order: perches, family: '丽鱼科', localNames: ['非洲鲫', '吴郭鱼'], longest: 60, heaviest: 4.3 },
  '106': { order: carps, family: '鲤科', localNames: ['鲮鱼'] },
  '107': {
    order: carps,
    family: '鲤科',
    localNames: ['花鲢', '胖头鱼', '大头鱼'],
    longest: 146,
    heaviest: 40,
  },
  '108': { order: catfish, family: '鲿科', localNames: ['黄辣丁', '昂刺鱼', '黄骨鱼'] },
  '109': { order: carps, family: '鲤科', localNames: ['白鲢', '鲢子'], longest: 105, heaviest: 50 },
  '110': { order: carps, family: '鲤科', localNames: ['黑鲩', '螺蛳青', '乌青'] },
  '111': { order: catfish, family: '鲇科', localNames: ['鲶鱼', '土鲶'], longest: 130, heaviest: 30 },
  '112': { order: carps, family: '鲤科', localNames: ['䱗', '餐条'] },
  '201': { order: carps, family: '鲤科', localNames: ['翘嘴鲌', '大白鱼'], longest: 102, heaviest: 9 },
  '202': { order: perches, family: '鳜科', localNames: ['桂鱼', '桂花鱼', '鳜花'], longest: 65, heaviest: 8 },
  '203': {
    order: perches,
    family: '鳢科',
    localNames: ['乌鳢', '乌鱼', '生鱼', '财鱼'],
    longest: 100,
    heaviest: 8,
  },
  '204': { order: perches, family: '太阳鱼科', localNames: ['加州鲈'], longest: 97, heaviest: 10.1 },
  '205': { order: carps, family: '鲤科', localNames: ['马口鱼', '桃花鱼'] },
  '206': { order: carps, family: '鲤科', localNames: ['光倒刺鲃'] },
  '207': { order: carps, family: '鲤科', localNames: ['竿鱼', '黄钻', '水老虎'], longest: 200, heaviest: 40 },
  '208': { order: carps, family: '鲤科', localNames: ['红眼鱼', '野草鱼'] },
  '301': { order: perches, family: '鲷科', localNames: ['黑加吉', '乌格'], longest: 50, heaviest: 3.2 },
  '302': { order: perches, family: '花鲈科', localNames: ['花鲈', '七星鲈', '鲈鱼'] },
  '303': { order: perches, family: '鲷科', localNames: ['黄翅', '黄脚立'] },
  '304': { order: scorpionfish, family: '平鲉科', localNames: ['褐菖鲉', '石九公', '虎头鱼'] },
  '305': { order: perches, family: '鮨科', localNames: ['斜带石斑鱼', '青斑'], longest: 120, heaviest: 15 },
  '306': { order: perches, family: '鲷科', localNames: ['加吉鱼', '红加吉'], longest: 100, heaviest: 9.7 },
  '307': { order: perches, family: '石首鱼科', localNames: ['黄花鱼', '黄瓜鱼'], longest: 80 },
  '308': { order: perches, family: '带鱼科', localNames: ['白带鱼', '刀鱼'] },
  '309': { order: perches, family: '鲭科', localNames: ['蓝点马鲛', '鲅鱼'], longest: 100 },
  '310': { order: '鲻形目', family: '鲻科', localNames: ['乌头', '乌鱼'], longest: 100, heaviest: 12 },
  '311': { order: perches, family: '石鲷科', localNames: ['石鲷'], longest: 80, heaviest: 6.4 },
  '312': {
    order: scorpionfish,
    family: '平鲉科',
    localNames: ['许氏平鲉', '黑头鱼'],
    longest: 65,
    heaviest: 3.1,
  },
  '313': { order: perches, family: '马鲅科', localNames: ['午鱼', '马友鱼'], longest: 200 },
  '314': { order: perches, family: '鲯鳅科', localNames: ['鬼头刀'], longest: 210, heaviest: 40 },
  '401': { order: '鲟形目', family: '鲟科', localNames: ['大腊子'] },
  '402': { order: carps, family: '胭脂鱼科', localNames: ['黄排', '火烧鳊'] },
  '403': { order: '鳗鲡目', family: '鳗鲡科', localNames: ['花鳗', '雪鳗'], longest: 200, heaviest: 20.5 },
  '404': { order: scorpionfish, family: '杜父鱼科', localNames: ['四鳃鲈'] },
  '405': { order: perches, family: '石首鱼科', localNames: ['金钱鮸'], longest: 200 },
  '406': {
    order: perches,
    family: '隆头鱼科',
    localNames: ['苏眉', '拿破仑鱼'],
    longest: 229,
    heaviest: 191,
  },
}

export const articleOn = (speciesId: string): Article => articles[speciesId]!
