import { unstableSetRender } from 'antd-mobile'
import { createRoot, type Root } from 'react-dom/client'
import { pause } from '../pause'

const roots = new WeakMap<Element | DocumentFragment, Root>()

// The kit's boxes that are opened by a call know only older versions of React by themselves.
unstableSetRender((node, container) => {
  const root = roots.get(container) ?? createRoot(container)
  roots.set(container, root)
  root.render(node)
  return async () => {
    // React refuses to take a tree down while it draws another.
    await pause()
    root.unmount()
  }
})
