/*
 * Defines the command that opens the track panel on the home map; the panel's code is loaded when
 * it first runs.
 */
import { Route } from 'lucide-react'
import { homeMap } from '../map/homeMap'
import type { Command } from '../navigation/command'

export const recordTrack: Command = {
  kind: 'trackRecord',
  title: '轨迹记录',
  icon: Route,
  colour: '#0ea5e9',
  run: () =>
    homeMap.go(async home => {
      const { LiveTrack } = await import('./live/LiveTrack')
      home.overlay(LiveTrack).open()
    }),
}
