/** Metres a second; 0 where no time has passed. */
export const averageSpeed = (metres: number, milliseconds: number) =>
  milliseconds > 0 ? metres / (milliseconds / 1000) : 0
