/*
 * Defines the commands that open the compass page and start navigation to a place.
 */
import { Compass, Navigation } from 'lucide-react'
import type { Command } from '../navigation/command'
import { push } from '../navigation/stack'
import { askForMotion } from '../platform/orientation'
import { navigateWithMapApp } from './navigateWithMapApp'
import { compassPage } from './pages'

export const compass: Command = {
  kind: 'compass',
  title: '指南针',
  icon: Compass,
  colour: '#14b8a6',
  // Motion is asked for while the tap is still being handled, as some browsers grant it only then.
  run: () => {
    askForMotion()
    return push(compassPage)
  },
}

export const navigate: Command = {
  kind: 'navigate',
  title: '导航',
  icon: Navigation,
  colour: '#3b82f6',
  // An empty address gets the general name too, hence || and not ??.
  run: ({ place }) => navigateWithMapApp(place?.address || '目标位置', place?.position),
}
