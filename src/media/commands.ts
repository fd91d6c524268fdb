/*
 * Describes the watermark camera as a command that opens its page for a given place.
 */
import { Stamp } from 'lucide-react'
import type { Command } from '../navigation/command'
import { push } from '../navigation/stack'
import { askForMotion } from '../platform/orientation'
import { watermarkCameraPage } from './pages'

export const watermarkCamera: Command = {
  kind: 'watermarkCamera',
  title: '水印相机',
  icon: Stamp,
  colour: '#f97316',
  // Motion is asked for before the push, still within the call that runs the command.
  run: ({ place }) => {
    askForMotion()
    return push(watermarkCameraPage, { place, stampDragAllowed: true })
  },
}
