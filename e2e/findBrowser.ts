import { findChromium } from '../scripts/chromium'

/** Before any test starts: the files' workers would install the browser at the same time, and get in each other's way. */
export default function findBrowser() {
  findChromium()
}
