import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url'
import { inTurn } from '../../base/inTurn'
import { smallerImage } from '../pictures/smallerImage'
import type { CodeAnswer, CodeOrder } from './codeWorker'
import CodeWorker from './codeWorker?worker&inline'

export type CodeFormat = CodeOrder['formats'][number]

/**
 * Reads codes in a worker, one picture after the other, until it is closed. Without formats it looks for every kind
 * of QR code and barcode.
 */
export class CodeReader {
  private readonly worker = new CodeWorker()
  private readonly next = inTurn()

  constructor(private readonly formats: CodeFormat[] = []) {}

  /** The texts of the codes in a moving picture; takes the picture over. */
  readFrame(frame: ImageData): Promise<string[]> {
    return this.read(frame, [frame.data.buffer])
  }

  /** Large codes are found in a small copy; small ones need a sharper look. */
  async readPhoto(photo: Blob): Promise<string[]> {
    const texts = await this.read(await smallerImage(photo, 1600))
    return texts.length > 0 ? texts : this.read(await smallerImage(photo, 3200))
  }

  close() {
    this.worker.terminate()
  }

  private read(picture: CodeOrder['picture'], handOver: Transferable[] = []): Promise<string[]> {
    return this.next(() => this.ask(picture, handOver))
  }

  private ask(picture: CodeOrder['picture'], handOver: Transferable[]): Promise<string[]> {
    const order: CodeOrder = { picture, formats: this.formats, wasm: new URL(wasm, location.href).href }
    return new Promise((resolve, fail) => {
      this.worker.onmessage = ({ data }: MessageEvent<CodeAnswer>) =>
        'texts' in data ? resolve(data.texts) : fail(new Error(data.error))
      this.worker.onerror = ({ message }) => fail(new Error(message))
      this.worker.postMessage(order, handOver)
    })
  }
}
