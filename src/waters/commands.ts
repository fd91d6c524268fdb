/*
 * Describes the command that opens the page of favourites, which it does only once the user has
 * signed in.
 */
import { Star } from 'lucide-react'
import type { Command } from '../navigation/command'
import { requireSignIn } from '../navigation/requireSignIn'
import { push } from '../navigation/stack'
import { favouritesPage } from './pages'

export const favourites: Command = {
  kind: 'favourites',
  title: '收藏',
  icon: Star,
  colour: '#3b82f6',
  async run() {
    if (await requireSignIn()) await push(favouritesPage)
  },
}
