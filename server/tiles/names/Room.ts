export type Box = [left: number, top: number, right: number, bottom: number]

/** Boxes on the map that are taken, kept by squares of a hundred pixels so that each is compared with few others. */
export class Room {
  private readonly occupied = new Map<string, Box[]>()

  /** Takes all the boxes when every one of them is free. */
  claim(boxes: Box[]): boolean {
    const free = boxes.every(box => this.isFree(box))
    if (free) for (const box of boxes) this.add(box)
    return free
  }

  private isFree(box: Box): boolean {
    return this.squares(box).every(key =>
      (this.occupied.get(key) ?? []).every(
        other => box[2] < other[0] || box[0] > other[2] || box[3] < other[1] || box[1] > other[3],
      ),
    )
  }

  add(box: Box) {
    for (const key of this.squares(box)) {
      const others = this.occupied.get(key)
      if (others) others.push(box)
      else this.occupied.set(key, [box])
    }
  }

  private squares([left, top, right, bottom]: Box): string[] {
    const keys: string[] = []
    for (let x = Math.floor(left / 100); x <= Math.floor(right / 100); x++) {
      for (let y = Math.floor(top / 100); y <= Math.floor(bottom / 100); y++) keys.push(`${x} ${y}`)
    }
    return keys
  }
}
