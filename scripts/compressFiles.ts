import { writeFile } from 'node:fs/promises'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import type { Plugin } from 'vite'
import capacitor from '../capacitor.config.ts'

/** Pictures are compressed already. */
const compressible = /\.(js|css|html|svg|wasm)$/

/** What fits into one packet comes no sooner. */
const leastBytes = 1400

/** The best quality takes twice the time for two per cent. */
const brotli = { params: { [constants.BROTLI_PARAM_QUALITY]: 10 } }
const compressors = {
  br: (content: Buffer) => promisify(brotliCompress)(content, brotli),
  gz: promisify<Buffer, Buffer>(gzip),
}

/** Puts beside each built file what the server sends in its place. The phone's package is compressed as a whole. */
export function compressFiles(): Plugin {
  return {
    name: 'compress-files',
    apply: ({ build }, { command }) => command === 'build' && build?.outDir !== capacitor.webDir,
    async writeBundle({ dir }, bundle) {
      const files = Object.values(bundle).filter(({ fileName }) => compressible.test(fileName))
      const compress = async (path: string, content: Buffer) => {
        if (content.length < leastBytes) return
        await Promise.all(
          Object.entries(compressors).map(async ([ending, compressed]) =>
            writeFile(`${path}.${ending}`, await compressed(content)),
          ),
        )
      }
      await Promise.all(
        files.map(file =>
          compress(`${dir}/${file.fileName}`, Buffer.from(file.type === 'chunk' ? file.code : file.source)),
        ),
      )
    },
  }
}
