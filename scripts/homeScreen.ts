import { readFileSync } from 'node:fs'
import sharp from 'sharp'
import type { Plugin } from 'vite'

const logo = readFileSync(new URL('../src/common/art/logo.svg', import.meta.url))
const sides = [180, 192, 512]
const icon = (side: number) => `icon-${side}.png`

const manifest = {
  name: 'Ostrelle',
  description: '掌握钓点，把握鱼情：钓鱼与赶海的地图',
  lang: 'zh-CN',
  start_url: '/',
  display: 'standalone',
  orientation: 'portrait',
  background_color: '#ffffff',
  theme_color: '#eceff3',
  icons: sides.map(side => ({
    src: `/${icon(side)}`,
    sizes: `${side}x${side}`,
    type: 'image/png',
    purpose: 'any maskable',
  })),
}

/** What a phone needs to put the app on its home screen: there Safari keeps what the user stores. */
export function allowHomeScreen(): Plugin {
  return {
    name: 'allow-home-screen',
    apply: 'build',
    async generateBundle() {
      const emit = (fileName: string, source: string | Uint8Array) =>
        this.emitFile({ type: 'asset', fileName, source })
      emit('manifest.webmanifest', JSON.stringify(manifest))
      for (const side of sides)
        emit(icon(side), await sharp(logo, { density: side }).resize(side).png().toBuffer())
    },
    transformIndexHtml: () => [
      // Else the password of a club's server would block it.
      {
        tag: 'link',
        attrs: { rel: 'manifest', href: '/manifest.webmanifest', crossorigin: 'use-credentials' },
        injectTo: 'head',
      },
      { tag: 'link', attrs: { rel: 'apple-touch-icon', href: `/${icon(180)}` }, injectTo: 'head' },
    ],
  }
}
