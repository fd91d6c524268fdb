interface Changed {
  id: string
  updatedAt: number
}

/**
 * The latest change first, as it was when each was listed first. Whoever tidies a list goes from row to row, and none
 * may jump away from under his finger.
 */
export class SteadyOrder {
  private readonly listed = new Map<string, number>()

  of<T extends Changed>(items: readonly T[]): T[] {
    for (const { id, updatedAt } of items) if (!this.listed.has(id)) this.listed.set(id, updatedAt)
    return [...items].sort((a, b) => this.listed.get(b.id)! - this.listed.get(a.id)!)
  }
}
