/** The people of the sample world: catches, reviews and tickets belong to them by their `id`. */
export interface Angler {
  id: number
  nickName: string
  phone: string
  province: string
  city: string
  isAdmin?: true
}

const at = (province: string, city: string) => ({ province, city })
const xiamen = at('福建省', '厦门市')

export const anglers: readonly Angler[] = [
  { id: 10001, nickName: '鼓浪老林', phone: '13800000001', ...xiamen, isAdmin: true },
  { id: 10002, nickName: '环岛路阿海', phone: '13800000002', ...xiamen },
  { id: 10003, nickName: '集美小潮', phone: '13800000003', ...xiamen },
  { id: 10004, nickName: '五缘湾路亚仔', phone: '13800000004', ...xiamen },
  { id: 10005, nickName: '赶海的陈姐', phone: '13800000005', ...xiamen },
  { id: 10006, nickName: '大嶝守礁人', phone: '13800000006', ...xiamen },
  { id: 10007, nickName: '浮漂一沉', phone: '13800000007', ...at('福建省', '漳州市') },
  { id: 10008, nickName: '东山岛阿明', phone: '13800000008', ...at('福建省', '漳州市') },
  { id: 10009, nickName: '崇武船钓老郭', phone: '13800000009', ...at('福建省', '泉州市') },
  { id: 10010, nickName: '晋江矶钓客', phone: '13800000010', ...at('福建省', '泉州市') },
  { id: 10011, nickName: '平潭追风', phone: '13800000011', ...at('福建省', '福州市') },
  { id: 10012, nickName: '夜钓不睡觉', phone: '13800000012', ...xiamen },
  { id: 10013, nickName: '潮汐表背诵员', phone: '13800000013', ...xiamen },
  { id: 10014, nickName: '空军司令', phone: '13800000014', ...xiamen },
  { id: 10015, nickName: '杏林湾鲫鱼王', phone: '13800000015', ...xiamen },
  { id: 10016, nickName: '同安水库老吴', phone: '13800000016', ...xiamen },
]

/** Has answered the older tickets. Nobody can sign in as this person, who has no phone number. */
export const supportStaff = {
  nickName: '客服小海',
  avatarUrl: '/files/angler-37.jpg',
  ...xiamen,
  isAdmin: true,
}
