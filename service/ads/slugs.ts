import { latin } from '@/core/latin'

/** The first words of a name in Latin letters, for an address or a file. */
export function slugOf(name: string): string {
  const words = (latin(name).match(/[a-z\d]+/g) ?? ['tovar']).slice(0, 3).join('-')
  return words.slice(0, 48)
}
