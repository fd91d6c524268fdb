import { Stamp } from 'lucide-react'
import type { Command } from '../navigation/command'
import { push } from '../navigation/stack'
import { watermarkCameraPage } from './pages'

export const watermarkCamera: Command = {
  kind: 'watermarkCamera',
  title: '水印相机',
  icon: Stamp,
  colour: '#f97316',
  run: ({ place }) => push(watermarkCameraPage, { place, stampDragAllowed: true }),
}
