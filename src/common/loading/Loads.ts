interface Load {
  refresh(): Promise<void>
  renew(): Promise<void>
}

/** What a page loads in several parts, as one. A part may be missing until later. */
export class Loads implements Load {
  constructor(private readonly parts: () => (Load | undefined)[]) {}

  readonly refresh = () => this.each(part => part.refresh())
  readonly renew = () => this.each(part => part.renew())

  private async each(load: (part: Load) => Promise<void>) {
    await Promise.all(this.parts().map(part => part && load(part)))
  }
}
