export function MoonPage(_: { latitude?: number; longitude?: number }) {
  return null
}
