interface Event {
  subject: string
  field: string
  value: string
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
 * Who has changed what, and what he knew then. It says what must have become of it: of each field the last change
 * holds, whoever made it and whenever he told of it, and a deletion holds unless there is a change that it didn't know.
 */
export class Ledger {
  private readonly events: Event[] = []
  private readonly deletions: { subject: string; knew: Knowledge }[] = []
  private cloud = nothing()
  private readonly phones: Knowledge[]
  private copy = nothing()

  constructor(phones: number) {
    this.phones = Array.from({ length: phones }, nothing)
  }

  note(phone: number, subject: string, changes: Record<string, string>) {
    const { certain, possible } = this.phones[phone]!
    for (const [field, value] of Object.entries(changes)) {
      const event = { subject, field, value }
      this.events.push(event)
      certain.add(event)
      possible.add(event)
    }
  }

  noteDeletion(phone: number, subject: string) {
    const { certain, possible } = this.phones[phone]!
    this.deletions.push({ subject, knew: { certain: new Set(certain), possible: new Set(possible) } })
  }

  exchanged(phone: number, { sent, whole }: { sent: boolean; whole: boolean }) {
    const { certain, possible } = this.phones[phone]!
    if (sent) learn(this.cloud.possible, possible)
    learn(possible, this.cloud.possible)
    if (!whole) return
    if (sent) learn(this.cloud.certain, certain)
    learn(certain, this.cloud.certain)
  }

  copyCloud() {
    this.copy = { ...this.cloud, certain: new Set(this.cloud.certain) }
  }

  /** What has been told since may come back by phones that know it. */
  putCopyBack() {
    this.cloud = { ...this.cloud, certain: new Set(this.copy.certain) }
  }

  get subjects(): string[] {
    return [...new Set(this.events.map(({ subject }) => subject))]
  }

  /** The last value that somebody has given to each field. */
  fieldsOf(subject: string): Record<string, string> {
    return Object.fromEntries(this.lastOf(subject).map(({ field, value }) => [field, value]))
  }

  wasDeleted = (subject: string) => this.deletions.some(deletion => deletion.subject === subject)

  /** Whether the subject may be there in the end, and whether it may be gone. */
  fate(subject: string): { there: boolean; gone: boolean } {
    const deletions = this.deletions.filter(deletion => deletion.subject === subject)
    const edits = this.lastOf(subject)
    return {
      there:
        deletions.length === 0 || edits.some(edit => !deletions.some(({ knew }) => knew.certain.has(edit))),
      gone:
        deletions.length > 0 && edits.every(edit => deletions.some(({ knew }) => knew.possible.has(edit))),
    }
  }

  private lastOf(subject: string): Event[] {
    const events = this.events.filter(event => event.subject === subject)
    return [...new Map(events.map(event => [event.field, event])).values()]
  }
}
