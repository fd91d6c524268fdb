/*
 * Describes the command that opens the user's catches. Sign-in is awaited first; if it gives no
 * yes, no page is pushed.
 */
import { Fish } from 'lucide-react'
import type { Command } from '../navigation/command'
import { requireSignIn } from '../navigation/requireSignIn'
import { push } from '../navigation/stack'
import { myCatchPage } from './pages'

export const myCatches: Command = {
  kind: 'myCatches',
  title: '渔获',
  icon: Fish,
  colour: '#f97316',
  async run() {
    if (await requireSignIn()) await push(myCatchPage)
  },
}
