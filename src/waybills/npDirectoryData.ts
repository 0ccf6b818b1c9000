import { at, searchedAt } from '@/core/api/contract'
import { useSuggestions } from '@/ui_kit/useSuggestions'
import { branchNumberIn } from './branchNumber'

const LEAST = 2

/** A town with branches, a branch or a street: Nova Poshta's own names. */
export interface NpPlace {
  Ref: string
  Description: string
}
export interface NpCity extends NpPlace {
  AreaDescription?: string
}
export interface NpStreet extends NpPlace {
  StreetsType?: string
}
export interface NpSettlement {
  ref: string
  name: string
  present?: string
  /** The town through which Nova Poshta delivers there; may be empty. */
  delivery_city?: string
  area?: string
  region?: string
}

/** A misspelt town would look as if it were still being searched. */
const empty = 'Нічого не знайдено'

export const useNpCities = (text: string, isWanted = true, shopId?: number) => ({
  ...useSuggestions(text, (query) => (isWanted && query.length >= LEAST ? at('/api/np/cities', { q: query }) : null), {
    shopId,
  }),
  empty,
})
type Named = Pick<NpPlace, 'Description'> | { name: string }
const nameOf = (place: Named) => ('name' in place ? place.name : place.Description)

/** What Enter takes for a typed number: that branch. №126 is not meant where №26 is closed. */
export function branchMeant<Place extends Named>(branches: readonly Place[], typed: string): Place | undefined {
  const number = branchNumberIn(typed)
  return number === null ? branches[0] : branches.find((one) => Number(/№\s*(\d+)/.exec(nameOf(one))?.[1]) === number)
}
/** With an empty text the first branches of the town. */
export const useNpBranches = (cityRef: string | null | undefined, text: string, shopId?: number) => ({
  ...useSuggestions(
    text,
    (query) => (cityRef ? searchedAt('/api/np/warehouses', { city_ref: cityRef, q: query }) : null),
    {
      shopId,
    },
  ),
  meant: branchMeant<NpPlace>,
  empty,
})
export const useNpSettlements = (text: string, isWanted: boolean, shopId: number) =>
  useSuggestions(
    text,
    (query) => (isWanted && query.length >= LEAST ? at('/api/np/settlements', { q: query }) : null),
    { shopId },
  )
/** The name alone, also of what is copied with it: «вул. Шевченка, 5, кв. 12», «вулиця Шевченка 5а». */
export const streetIn = (text: string): string =>
  text
    .trim()
    .replace(/^(?:[а-яі]{2,6}\.|(?:вул|вулиця|проспект|пр-т|бульвар|б-р|провулок|площа)(?=\s))\s*/i, '')
    .replace(/,.*/, '')
    .replace(/\s+(?:буд\S*\s*)?\d+[а-яіїєґ]?(?:[/-]\d+)?(?:\s+кв.*)?$/i, '')
    .trim()

/** A settlement has streets of its own; a town from an order's address is asked by its ref. */
export const useNpStreets = (place: { settlement?: string; city?: string } | null, text: string, shopId: number) =>
  useSuggestions(
    text,
    (query) => {
      const street = streetIn(query)
      if (street.length < LEAST || !(place?.settlement || place?.city)) return null
      return place.settlement
        ? at('/api/np/settlement-streets', { settlement_ref: place.settlement, q: street })
        : at('/api/np/streets', { city_ref: place.city ?? '', q: street })
    },
    { shopId },
  )
