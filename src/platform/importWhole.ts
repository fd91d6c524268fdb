const onTheWay = new Map<string, Promise<void>>()

/**
 * Imports a script once all files that it needs have come. Browsers never ask again for a script that they have once
 * failed to import, so that a moment without a network would cost its page until the app's next start. The build lets
 * every `import()` of the app go this way.
 */
export async function importWhole<Module>(importScript: () => Promise<Module>, files: string[] = []) {
  await Promise.all(files.map(file => bring(`/${file}`)))
  return importScript()
}

function bring(path: string): Promise<void> {
  const known = onTheWay.get(path)
  if (known) return known
  const coming = path.endsWith('.css') ? applyStyles(path) : fetchScript(path)
  onTheWay.set(path, coming)
  coming.catch(() => onTheWay.delete(path))
  return coming
}

/** From then on the browser has it, where the import finds it. */
async function fetchScript(path: string) {
  if (document.querySelector(`script[src="${path}"], link[rel=modulepreload][href="${path}"]`)) return
  const response = await fetch(path)
  if (!response.ok) throw new Error(`${path}: ${response.status}`)
  await response.arrayBuffer()
}

async function applyStyles(path: string) {
  if (document.querySelector(`link[rel=stylesheet][href="${path}"]`)) return
  const link = Object.assign(document.createElement('link'), { rel: 'stylesheet', href: path })
  document.head.append(link)
  await new Promise((resolve, reject) => {
    link.onload = resolve
    link.onerror = () => {
      link.remove()
      reject(new Error(`${path} did not come`))
    }
  })
}
