/** Metres a second; nobody is fast in no time. */
export const averageSpeed = (metres: number, milliseconds: number) =>
  milliseconds > 0 ? metres / (milliseconds / 1000) : 0
