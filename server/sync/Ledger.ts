interface Event {
  subject: string
  field: string
  value: string
  /** What its author certainly knew, and what he may have known. */
  known: Set<Event>
  maybeKnown: Set<Event>
}

/** What somebody has heard of, for certain and at most: after a broken exchange nobody can tell. */
interface Knowledge {
  certain: Set<Event>
  possible: Set<Event>
}

const nothing = (): Knowledge => ({ certain: new Set(), possible: new Set() })

const learn = (to: Set<Event>, from: Set<Event>) => {
  for (const event of from) to.add(event)
}

/**
 * Who has changed what, and what he knew then. It says what may have become of it: whoever changes something that
 * he knows replaces it for good; of two who did not know of each other either may have the last word.
 */
export class Ledger {
  private readonly events: Event[] = []
  private readonly cloud = nothing()
  private readonly phones = [nothing(), nothing()]

  note(phone: number, subject: string, changes: Record<string, string>) {
    const { certain, possible } = this.phones[phone]!
    for (const [field, value] of Object.entries(changes)) {
      const event = { subject, field, value, known: new Set(certain), maybeKnown: new Set(possible) }
      this.events.push(event)
      certain.add(event)
      possible.add(event)
    }
  }

  exchanged(phone: number, { sent, whole }: { sent: boolean; whole: boolean }) {
    const { certain, possible } = this.phones[phone]!
    if (sent) learn(this.cloud.possible, possible)
    learn(possible, this.cloud.possible)
    if (!whole) return
    if (sent) learn(this.cloud.certain, certain)
    learn(certain, this.cloud.certain)
  }

  get subjects(): string[] {
    return [...new Set(this.events.map(({ subject }) => subject))]
  }

  fieldsOf(subject: string): string[] {
    return [...new Set(this.of(subject).map(({ field }) => field))]
  }

  /**
   * The values that a field may have in the end. What was deleted together with the subject may be lost for good:
   * then the field may be as it was before anybody set it.
   */
  last(subject: string, field: string, unset?: string): string[] {
    const events = this.of(subject).filter(event => event.field === field)
    const deletions = this.of(subject).filter(event => event.field === 'deleted')
    const lasting = events.filter(event => !deletions.some(({ maybeKnown }) => maybeKnown.has(event)))
    const values = events.filter(event => !lasting.some(({ known }) => known.has(event)))
    return [...values.map(({ value }) => value), ...(lasting.length === 0 && unset ? [unset] : [])]
  }

  /** Whether the subject may be there in the end, and whether it may be gone: an edit wins over a deletion. */
  fate(subject: string): { there: boolean; gone: boolean } {
    const events = this.of(subject)
    const deletions = events.filter(({ field }) => field === 'deleted')
    const edits = events.filter(({ field }) => field !== 'deleted')
    return {
      there: deletions.every(({ known }) => edits.some(edit => !known.has(edit))),
      gone:
        deletions.length > 0 && edits.every(edit => deletions.some(({ maybeKnown }) => maybeKnown.has(edit))),
    }
  }

  private of(subject: string): Event[] {
    return this.events.filter(event => event.subject === subject)
  }
}
