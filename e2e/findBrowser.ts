import { findChromium } from '../scripts/chromium'
import { findWebkit } from '../scripts/webkit'

/** Before any test starts: the files' workers would install the browsers at the same time, and get in each other's way. */
export default function findBrowser() {
  findChromium()
  findWebkit()
}
