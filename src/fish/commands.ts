/*
 * Defines three commands for the fish pages, with their titles, icons and what a tap runs.
 * Identifying and the encyclopedia open at once, while the index first asks for sign-in.
 */
import { BookOpen, ChartSpline, ScanSearch } from 'lucide-react'
import type { Command, CommandStart } from '../navigation/command'
import { requireSignIn } from '../navigation/requireSignIn'
import { push, pushRoute } from '../navigation/stack'
import { reportRetentionEvent } from '../net/usageLog'
import { askForMotion } from '../platform/orientation'
import { session } from '../store/session'
import { fishIdentifyCameraPage, fishingIndexPage } from './pages'

export const fishingIndex: Command = {
  kind: 'fishingIndex',
  title: '钓鱼指数',
  titleAtPlace: '看鱼情',
  icon: ChartSpline,
  colour: '#3b82f6',
  run: openFishingIndex,
}

export const fishIdentify: Command = {
  kind: 'fishIdentify',
  title: '拍照识鱼',
  icon: ScanSearch,
  colour: '#ef4444',
  run: () => {
    // Comes first, while the tap is still being handled, as some browsers grant motion access only
    // during a user's gesture.
    askForMotion()
    return push(fishIdentifyCameraPage)
  },
}

export const fishEncyclopedia: Command = {
  kind: 'fishEncyclopedia',
  title: '鱼种百科',
  icon: BookOpen,
  colour: '#10b981',
  run: () => pushRoute('/fish-bk'),
}

async function openFishingIndex({ life, place }: CommandStart) {
  if (!session.signedIn) {
    reportRetentionEvent('toolbox_require_login_fishingIndex', '工具箱功能需登录:钓鱼指数')
  }
  // Signing in can take a while, so the starting page may have ended by then; in that case nothing
  // is opened.
  if ((await requireSignIn({ quiet: true })) && life.open) await push(fishingIndexPage, { place })
}
