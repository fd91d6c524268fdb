import type { Article } from './article'
import type { Species } from './species'

/**
 * Stands for every fish without a page of its own, so that nobody has to record his under a false name. It has none
 * either, and no place, record or advice speaks of it.
 */
export const otherFish: Species = {
  id: '900',
  name: '其他鱼',
  scientificName: '',
  warmth: [0, 10, 28, 35],
  light: { night: 0.5, twilight: 0.5, day: 0.5 },
  note: '',
}

/** Edible ones by which it is found. No pufferfish and no protected fish may be among them. */
const names = `
  黄鳝 鳝鱼 河鳗 鳗鱼 鳗鲡 白鳝 青鳝 江团 长吻鮠 肥沱 鮰鱼 虹鳟 金鳟 鳟鱼 三文鱼 湘云鲫 工程鲫 巴沙鱼 淡水鲳 淡水白鲳 红鲳
  银鲴 细鳞鲴 细鳞斜颌鲴 光唇鱼 溪石斑 淡水石斑 石斑溪鱼 宽鳍鱲 桃花鱼 溪哥 棍子鱼 船丁鱼 船钉子 蛇鮈 银鮈 棒花鱼 沙塘鳢 塘鳢 土步鱼
  虎头鲨 老头鱼 刺鳅 沙鳅 花鳅 胡子鲶 胡子鲇 塘虱 塘角鱼 埃及塘虱 革胡子鲶 怀头鲶 鳑鲏 花䱻 唇䱻 吉花 麻鲤 重唇鱼 银鱼 公鱼 池沼公鱼 多春鱼
  红梢子 红尾鲌 蒙古鲌 鲌鱼 青梢 红鳍鲌 雅罗鱼 华子鱼 滑子鱼 瓦氏雅罗鱼 丁桂鱼 丁鱥 欧鳊 梭鲈 河鲈 五道黑 赤鲈 狗鱼 白斑狗鱼 江鳕
  山鲶鱼 青波 中华倒刺鲃 倒刺鲃 白甲鱼 鲃鱼 麦鲮 泰鲮 野鲮 嘉鱼 卷口鱼 斗鱼 清道夫 鳄雀鳝 笋壳鱼 宝石鲈 蓝鳃 太阳鱼 条纹鲈 澳洲龙纹斑 虫纹鳕鲈
  六线鱼 大泷六线鱼 黄棒子 牛尾鱼 鲬鱼 辫子鱼 比目鱼 牙鲆 左口 偏口 鲽鱼 多宝鱼 大菱鲆 舌鳎 龙利鱼 龙脷 鳎目鱼 鳎沙 梭鱼 鮻鱼 凤尾鱼 鲚鱼
  颌针鱼 针鱼 青针 针良鱼 水针 黄姑鱼 黄婆鸡 白姑鱼 白米子 叫姑鱼 春子鱼 梅童鱼 梅子鱼 大头梅 鮸鱼 米鱼 鳘鱼 敏鱼 毛鲿鱼 鲵鱼 美国红鱼 红鼓鱼 星鲈
  海鳗 狼牙鳝 门鳝 星鳗 康吉鳗 沙鳗 金枪鱼 吞拿鱼 鲣鱼 炸弹鱼 旗鱼 马林鱼 剑鱼 章红 章雄 油甘鱼 鰤鱼 青甘 红甘 黄尾鰤 牛港 珍鲹 浪人鲹 六带鲹 鲹鱼
  金鲳 黄腊鲳 鲳鲹 黄立鲳 竹荚鱼 竹筴鱼 刺巴 军曹鱼 海鲡 黑鲳 乌鲳 刺鲳 斑鰶 鰶鱼 海鲫 黄鲫 黄尖子 青鳞鱼 沙丁鱼 鳀鱼 海蜒 丁香鱼 鲱鱼 鳓鱼 曹白鱼 力鱼
  石鲈 三线矶鲈 黄鸡鱼 鸡鱼 胡椒鲷 包公鱼 加志 打铁婆 平鲷 黄锡鲷 金丝鲷 二长棘鲷 笛鲷 红友 红鱼 青嘴 龙占 龙尖 连尖 裸颊鲷 青衣 鹦嘴鱼 鹦哥鱼 隆头鱼 海猪鱼
  斑石鲷 黑毛 斑鱾 口太 尾长 黑鱾 瓜子鱲 方头鱼 马头鱼 甘鲷 大眼鲷 大眼鸡 大目鱼 木棉鱼 天竺鲷 龙头鱼 豆腐鱼 水潺 九肚鱼 狗母鱼 狗棍 蛇鲻 那哥鱼
  虾虎鱼 鰕虎鱼 沙光鱼 光鱼 油光鱼 弹涂鱼 跳跳鱼 乌塘鳢 绿鳍鱼 红娘鱼 鲂鮄 安康鱼 鮟鱇 虱目鱼 大海鲢 海鲢 鳕鱼 明太鱼 秋刀鱼 飞鱼 小鲨鱼 魣鱼 海狼 金梭鱼 黑鳃
  三刀鱼 油鱼 银鼓鱼 鸡笼鲳 鲾鱼 花仙 红目鲢 长尾鲷 石老 鱿鱼 软丝 墨鱼 乌贼 章鱼 八爪鱼 八带
  魟鱼 赤魟 魔鬼鱼 鳗鲇 鳗鲶 沙毛 鬼鲉 虎鲉 老虎鱼 石头鱼 毒鲉 蓑鲉 狮子鱼 海鲇 海鲶鱼 金钱鱼 金鼓鱼 倒吊`

export const otherArticle: Article = {
  order: '',
  family: '',
  localNames: names.trim().split(/\s+/),
  looks: '',
  traits: [],
  water: '咸淡水',
  layer: '',
  habitat: '',
  range: '',
  food: '',
}
