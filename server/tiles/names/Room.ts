type Box = [left: number, top: number, right: number, bottom: number]

/** Boxes that are taken, in drawers of a hundred pixels. */
export class Room {
  private readonly taken = new Map<string, Box[]>()

  /** Takes all the boxes when every one of them is free. */
  take(boxes: Box[]): boolean {
    const free = boxes.every(box =>
      this.drawers(box).every(key =>
        (this.taken.get(key) ?? []).every(
          other => box[2] < other[0] || box[0] > other[2] || box[3] < other[1] || box[1] > other[3],
        ),
      ),
    )
    if (free) {
      for (const box of boxes) {
        for (const key of this.drawers(box)) this.taken.set(key, [...(this.taken.get(key) ?? []), box])
      }
    }
    return free
  }

  private drawers([left, top, right, bottom]: Box): string[] {
    const keys: string[] = []
    for (let x = Math.floor(left / 100); x <= Math.floor(right / 100); x++) {
      for (let y = Math.floor(top / 100); y <= Math.floor(bottom / 100); y++) keys.push(`${x} ${y}`)
    }
    return keys
  }
}
