import { unstableSetRender } from 'antd-mobile'
import { createRoot, type Root } from 'react-dom/client'
import { pause } from '../pause'

const roots = new WeakMap<Element | DocumentFragment, Root>()

// By itself, the kit shows boxes that a function call opens only with React 18 or older.
unstableSetRender((node, container) => {
  const root = roots.get(container) ?? createRoot(container)
  roots.set(container, root)
  root.render(node)
  return async () => {
    // React can't remove a tree while it draws another.
    await pause()
    root.unmount()
  }
})
