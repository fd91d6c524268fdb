/** What administrators choose from, by the "type" of the question. */
export const optionLists: Record<number, { id: number; title: string }[]> = {
  1: [
    { id: 1, title: '与钓鱼无关' },
    { id: 2, title: '广告或交易信息' },
    { id: 3, title: '盗用他人照片' },
    { id: 4, title: '重复发布' },
    { id: 5, title: '言语不当' },
  ],
  2: [
    { id: 1, title: '精彩渔获 +20经验' },
    { id: 2, title: '少见鱼种 +30经验' },
    { id: 3, title: '放流小鱼 +10经验' },
  ],
}
