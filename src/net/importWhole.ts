import { learnReach } from './networkReturn'
import { readPieces } from './readPieces'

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
  const coming = isThere(path) ? Promise.resolve() : fetchPatiently(path)
  onTheWay.set(path, coming)
  coming.catch(() => onTheWay.delete(path))
  return coming
}

const isThere = (path: string) =>
  document.querySelector(
    `script[src="${path}"], link[href="${path}"]:is([rel=modulepreload], [rel=stylesheet])`,
  )

/** The server has been updated twice since the app was opened: it keeps the files of one build before. */
export class FileGone extends Error {}

/** A page consists of a dozen files, of which a weak network may fail to bring one. */
async function fetchPatiently(path: string, tries = 4): Promise<void> {
  try {
    await fetchFile(path)
    if (path.endsWith('.css')) await applyStyles(path)
  } catch (error) {
    if (error instanceof FileGone) throw error
    if (tries === 1 || !navigator.onLine) {
      learnReach(false)
      throw error
    }
    await new Promise(resolve => setTimeout(resolve, 500))
    return fetchPatiently(path, tries - 1)
  }
}

/** Milliseconds that a file may stay silent; by themselves browsers wait for minutes. */
const longestSilence = 30_000

/** From then on the browser has it, where an import or a worker finds it. */
export async function fetchFile(path: string) {
  const silence = new AbortController()
  const giveUp = () => silence.abort()
  let timer = setTimeout(giveUp, longestSilence)
  try {
    const answer = await fetch(path, { signal: silence.signal })
    if (answer.status === 404) throw new FileGone(path)
    // The network of a harbour answers with its login page until somebody signs in.
    if (!answer.ok || answer.headers.get('content-type')?.includes('html'))
      throw new Error(`No file at ${path}`)
    await readPieces(answer, () => {
      clearTimeout(timer)
      timer = setTimeout(giveUp, longestSilence)
    })
  } finally {
    clearTimeout(timer)
  }
}

async function applyStyles(path: string) {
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
