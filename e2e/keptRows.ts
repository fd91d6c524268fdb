import type { Page } from 'playwright-core'

type Row = [key: (string | number)[], row: unknown]

/**
 * Puts rows, under account, list and what tells them apart, where the app looks for them at its next start. The page may
 * be any of the same address.
 */
export const keepRows = (page: Page, rows: readonly Row[]) =>
  page.evaluate(
    rows =>
      new Promise<void>((resolve, reject) => {
        const opening = indexedDB.open('ostrelle', 1)
        opening.onupgradeneeded = () => {
          for (const store of ['entries', 'records']) opening.result.createObjectStore(store)
        }
        opening.onerror = reject
        opening.onsuccess = () => {
          const writing = opening.result.transaction('records', 'readwrite')
          for (const [key, row] of rows) writing.objectStore('records').put(row, key)
          writing.onerror = reject
          writing.oncomplete = () => {
            opening.result.close()
            resolve()
          }
        }
      }),
    rows as Row[],
  )
