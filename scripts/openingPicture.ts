import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { type Plugin, runnerImport } from 'vite'

type Drawing = typeof import('../src/common/art/SplashView')

/** Draws the opening picture into the start page, so that it is seen before the first script has come. */
export function drawOpeningPicture(): Plugin {
  return {
    name: 'draw-opening-picture',
    transformIndexHtml: {
      order: 'post',
      async handler(html) {
        const { module } = await runnerImport<Drawing>('/src/common/art/SplashView.tsx')
        const picture = renderToStaticMarkup(createElement(module.SplashView))
        // In the head, the other styles would hold the picture up until they have come.
        const styles = html.match(/ *<link rel="stylesheet"[^>]*>\n/g) ?? []
        return styles
          .reduce((page, link) => page.replace(link, ''), html)
          .replace('<!-- SplashView -->', picture)
          .replace(/ *<\/body>/, `${styles.join('')}$&`)
      },
    },
  }
}
