import { anyRecord, text } from '../base/readers'

/** Puts records, readable or not, where the lists of these names will read them. */
export async function storeRecords(lists: Record<string, readonly unknown[]>) {
  // Of the app that runs now: a test may start it several times.
  const { writeRows } = await import('./recordRows')
  await writeRows(
    Object.entries(lists).flatMap(([list, records]) =>
      records.map((record, place) => ({
        name: { owner: '', list },
        id: [text(anyRecord(record)?.id) ?? place],
        row: () => ({ place, record }),
      })),
    ),
  )
}
