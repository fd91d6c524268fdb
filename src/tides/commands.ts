/*
 * Offers the moon page as a command.
 */
import { MoonStar } from 'lucide-react'
import { currentLocation } from '../location/currentLocation'
import type { Command } from '../navigation/command'
import { push } from '../navigation/stack'
import { moonPage } from './pages'

export const moonPhase: Command = {
  kind: 'moonPhase',
  title: '月相',
  icon: MoonStar,
  colour: '#a855f7',
  // The position is read when the command runs; a place without one falls back to the current
  // location.
  run: ({ place }) => push(moonPage, { position: place?.position ?? currentLocation.position }),
}
