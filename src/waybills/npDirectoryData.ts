import { at } from '@/core/api/contract'
import { useSuggestions } from '@/ui_kit/useSuggestions'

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

/** Alone, or as buyers write it: «відділення №26». That of a house is none: «Перемоги 26». */
const BRANCH_NUMBER = /^(?:№?\s*(?=\d+$)|(?:від(?:д[а-яії]*)?|поштомат)[.\s№]*)(\d+)/i
/** What Enter takes for a typed number: that branch. №126 is not meant where №26 is closed. */
export function branchMeant<Place extends Named>(branches: readonly Place[], typed: string): Place | undefined {
  const number = BRANCH_NUMBER.exec(typed.trim())?.[1]
  return number ? branches.find((one) => /№\s*(\d+)/.exec(nameOf(one))?.[1] === number) : branches[0]
}
/** With an empty text the first branches of the town. */
export const useNpBranches = (cityRef: string | null | undefined, text: string, shopId?: number) => ({
  ...useSuggestions(text, (query) => (cityRef ? at('/api/np/warehouses', { city_ref: cityRef, q: query }) : null), {
    shopId,
  }),
  meant: branchMeant<NpPlace>,
  empty,
})
export const useNpSettlements = (text: string, isWanted: boolean, shopId: number) =>
  useSuggestions(
    text,
    (query) => (isWanted && query.length >= LEAST ? at('/api/np/settlements', { q: query }) : null),
    { shopId },
  )
/** A settlement has streets of its own; a town from an order's address is asked by its ref. */
export const useNpStreets = (place: { settlement?: string; city?: string } | null, text: string, shopId: number) =>
  useSuggestions(
    text,
    (query) => {
      const street = query.trim()
      if (street.length < LEAST || !(place?.settlement || place?.city)) return null
      return place.settlement
        ? at('/api/np/settlement-streets', { settlement_ref: place.settlement, q: street })
        : at('/api/np/streets', { city_ref: place.city ?? '', q: street })
    },
    { shopId },
  )
