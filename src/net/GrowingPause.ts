/**
 * Milliseconds between tries: each time twice as many, up to the longest. A part is chance, as all phones would else be
 * back in the same moment when a server has started again.
 */
export class GrowingPause {
  private last = 0

  constructor(
    private readonly shortest: number,
    private readonly longest: number,
  ) {}

  next(): number {
    this.last = Math.min(this.last * 2 || this.shortest, this.longest)
    return this.last * (0.8 + 0.4 * Math.random())
  }

  /** After a success. */
  beginAnew() {
    this.last = 0
  }
}
