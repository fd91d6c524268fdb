import { relative } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { ChildNode, Plugin as StylePlugin } from 'postcss'
import type { Plugin } from 'vite'
import { rooms } from './rooms.ts'

const src = fileURLToPath(new URL('../src', import.meta.url))

/**
 * Styles arrive in any order, as each page brings its own. So every room has a cascade layer: what a page says
 * of a control wins over what the control says of itself, and both win over what packages bring.
 */
export function layerStyles(): StylePlugin {
  return {
    postcssPlugin: 'layer-styles',
    // Here `composes` has brought in styles of other files, which keep the layer of their own.
    OnceExit(root, { AtRule }) {
      const { nodes } = root
      root.removeAll()
      for (const node of nodes) {
        const layer = layerOf(node)
        const last = root.last
        if (!layer) root.append(node)
        else if (last?.type === 'atrule' && last.params === layer) last.append(node)
        else root.append(new AtRule({ name: 'layer', params: layer, nodes: [node], source: node.source }))
      }
    },
  }
}

function layerOf(node: ChildNode): string | undefined {
  const file = node.source?.input.file
  if (!file || (node.type === 'atrule' && ['charset', 'import', 'layer'].includes(node.name))) return
  const [room] = relative(src, file).split(/[\\/]/)
  return file.includes('node_modules') ? 'kit' : rooms.find(each => each === room)
}

/** Says at the very top of the start page which layer wins over which: the later one. */
export function orderStyleLayers(): Plugin {
  const [ground, ...others] = rooms.filter(room => room !== 'main.tsx')
  return {
    name: 'order-style-layers',
    transformIndexHtml: () => [
      { tag: 'style', children: `@layer ${[ground, 'kit', ...others].join()};`, injectTo: 'head-prepend' },
    ],
  }
}
