/** Splits a track's points. `begins` says whether a new piece begins with a point, given the point before it. */
export function piecesOf<T>(points: readonly T[], begins: (point: T, before: T) => boolean): T[][] {
  const pieces: T[][] = []
  for (const [index, point] of points.entries()) {
    const before = points[index - 1]
    if (!before || begins(point, before)) pieces.push([])
    pieces.at(-1)!.push(point)
  }
  return pieces
}
