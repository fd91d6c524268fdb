/*
 * Two commands that open weather views: one pushes the weather page with the place it was called
 * for, the other passes the calling page's life on to the cloud map.
 */
import { CloudSun, Satellite } from 'lucide-react'
import type { Command } from '../navigation/command'
import { push } from '../navigation/stack'
import { openWeatherCloudMap } from './openWeatherCloudMap'
import { weatherPage } from './pages'

export const realtimeWeather: Command = {
  kind: 'realtimeWeather',
  title: '实时天气',
  titleAtPlace: '看天气',
  icon: CloudSun,
  colour: '#06b6d4',
  run: ({ place }) => push(weatherPage, { place }),
}

export const weatherCloudMap: Command = {
  kind: 'weatherCloudMap',
  title: '气象云图',
  icon: Satellite,
  colour: '#6366f1',
  run: ({ life }) => openWeatherCloudMap(life),
}
