import createPurifier from 'dompurify'
import { type MouseEvent, useMemo } from 'react'
import { absoluteImageUrl } from '../common/imageUrl'
import { launchExternalUrl } from '../platform/outsideApps'
import { isWebAddress, leavesApp } from './addresses'
import { openWebView } from './pages'
import styles from './RichText.module.css'

interface Props {
  /** As the server gives it. */
  html: string
  /** Opens a link that names a page of the app. */
  onPath: (path: string) => void
  /** A few words above a page: of their formatting only line breaks and links to pages are left. */
  note?: boolean
}

/** Text that others have formatted. Nothing in it runs, asks for input, lies over the app or replaces it. */
export function RichText({ html, onPath, note = false }: Props) {
  const cleaned = useMemo(
    () => ({ __html: purifier.sanitize(html, note ? forNotes : forArticles) }),
    [html, note],
  )
  const openLink = (event: MouseEvent) => {
    const link = (event.target as Element).closest('a, area')
    if (!link) return
    event.preventDefault()
    const path = link.getAttribute('path')
    const address = link.getAttribute('href') ?? ''
    if (path) onPath(path)
    else if (isWebAddress(address)) openWebView(link.textContent.trim(), address)
    else if (leavesApp(address)) void launchExternalUrl(address)
  }
  const look = note ? styles.note : styles.text
  // biome-ignore lint/security/noDangerouslySetInnerHtml: it has been cleaned
  return <div className={look} dangerouslySetInnerHTML={cleaned} onClick={openLink} />
}

const purifier = createPurifier(window)
purifier.addHook('uponSanitizeAttribute', ({ nodeName }, attribute) => {
  if (nodeName === 'IMG' && attribute.attrName === 'src') {
    attribute.attrValue = absoluteImageUrl(attribute.attrValue)
  }
})

const forNotes = { ALLOWED_TAGS: ['a', 'br'], ALLOWED_ATTR: ['path'] }
const forArticles = {
  USE_PROFILES: { html: true },
  ADD_ATTR: ['path'],
  FORBID_TAGS: ['style', 'form', 'input', 'button', 'textarea', 'select', 'dialog'],
  FORBID_ATTR: ['popover'],
}
