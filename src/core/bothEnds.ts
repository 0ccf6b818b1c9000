/**
 * Names of goods wrap wherever somebody chooses or takes goods by them: size and colour stand at the end. This is for places
 * with a fixed number of lines, as tiles and titles are.
 */
export function bothEnds(name: string, most: number): string {
  const half = Math.floor((most - 1) / 2)
  return name.length > most ? `${name.slice(0, half).trimEnd()}…${name.slice(-half).trimStart()}` : name
}
