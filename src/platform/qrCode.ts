/*
 * Finds the text of a QR code in a picture, loading the WebAssembly reader only when it is first
 * needed.
 */
import { smallerImage } from './pictures/smallerImage'

/** The text of the QR code that a picture shows. */
export async function readQrCode(picture: Blob): Promise<string> {
  const [{ prepareZXingModule, readBarcodes }, { default: wasm }] = await Promise.all([
    import('zxing-wasm/reader'),
    import('zxing-wasm/reader/zxing_reader.wasm?url'),
  ])
  // Has to precede the reading, which otherwise would look for the wasm file somewhere other than
  // the bundled address.
  prepareZXingModule({ overrides: { locateFile: () => wasm } })
  const [code] = await readBarcodes(await smallerImage(picture, 1600), { formats: ['QRCode'] })
  if (!code?.text) throw new Error('图片中没有找到二维码')
  return code.text
}
