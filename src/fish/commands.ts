import { ChartSpline } from 'lucide-react'
import { requireSignIn } from '../account/requireSignIn'
import type { Command, CommandStart } from '../navigation/command'
import { push } from '../navigation/stack'
import { reportRetentionEvent } from '../net/usageLog'
import { session } from '../store/session'
import { fishingIndexPage } from './pages'

export const fishingIndex: Command = {
  kind: 'fishingIndex',
  title: '钓鱼指数',
  titleAtPlace: '看鱼情',
  icon: ChartSpline,
  colour: '#3b82f6',
  run: openFishingIndex,
}

async function openFishingIndex({ life, place }: CommandStart) {
  if (!session.signedIn) {
    reportRetentionEvent('toolbox_require_login_fishingIndex', '工具箱功能需登录:钓鱼指数')
  }
  if ((await requireSignIn({ quiet: true })) && life.open) await push(fishingIndexPage, { place })
}
