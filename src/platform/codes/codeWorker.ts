import {
  prepareZXingModule,
  purgeZXingModule,
  type ReadInputBarcodeFormat,
  readBarcodes,
} from 'zxing-wasm/reader'

export interface CodeOrder {
  picture: Blob | ImageData
  formats: ReadInputBarcodeFormat[]
  /** A whole address: the worker's script has none of its own that a path could belong to. */
  wasm: string
}

/** The texts of all codes, or why they could not be read. */
export type CodeAnswer = { texts: string[] } | { error: string }

addEventListener('message', async ({ data }: MessageEvent<CodeOrder>) => {
  let answer: CodeAnswer
  try {
    answer = { texts: await textsOf(data) }
  } catch (error) {
    answer = { error: String(error) }
    // Without a network the reader may not have come.
    purgeZXingModule()
  }
  postMessage(answer)
})

let address = ''
/** The same for the worker's life: with another function the reader would be loaded anew. */
const locateFile = () => address

async function textsOf({ picture, formats, wasm }: CodeOrder): Promise<string[]> {
  address = wasm
  prepareZXingModule({ overrides: { locateFile } })
  const found = await readBarcodes(picture, { formats })
  return found.map(({ text }) => text)
}
