import { readFileSync } from 'node:fs'

/** A file of `data/`. Read rather than imported: as modules the large ones would take seconds to start. */
export const geographyFile = (name: string): Buffer =>
  readFileSync(new URL(`./data/${name}`, import.meta.url))

export const readGeography = <T>(name: string): T => JSON.parse(geographyFile(`${name}.json`).toString())
