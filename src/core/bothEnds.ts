/** For a name that is cut where goods are chosen: their size and colour stand at its end. */
export function bothEnds(name: string, most: number): string {
  const half = Math.floor((most - 1) / 2)
  return name.length > most ? `${name.slice(0, half).trimEnd()}…${name.slice(-half).trimStart()}` : name
}
