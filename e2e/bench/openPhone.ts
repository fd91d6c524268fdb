import type { BrowserContext } from 'playwright-core'
import { Phone } from '../phone'

/** The TypeScript runner names functions by a helper of its own, which pages don't have. */
export const bearNames = (context: BrowserContext) =>
  context.addInitScript('globalThis.__name = named => named')

export async function openPhone(context: BrowserContext, address: string): Promise<Phone> {
  await bearNames(context)
  return new Phone(await context.newPage(), context, address)
}
