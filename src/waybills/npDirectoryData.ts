import { useSuggestions } from '@/ui_kit/useSuggestions'

const inQuery = encodeURIComponent
const LEAST = 2

/** A town with branches, a branch or a street: Nova Poshta's own names. */
interface NpPlace {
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

export const useNpCities = (text: string, isWanted = true, shopId?: number) =>
  useSuggestions<NpCity>(
    text,
    (query) => (isWanted && query.length >= LEAST ? `/api/np/cities?q=${inQuery(query)}` : null),
    shopId,
  )
/** With an empty text the first branches of the town. */
export const useNpBranches = (cityRef: string | null | undefined, text: string, shopId?: number) =>
  useSuggestions<NpPlace>(
    text,
    (query) => (cityRef ? `/api/np/warehouses?city_ref=${inQuery(cityRef)}&q=${inQuery(query)}` : null),
    shopId,
  )
export const useNpSettlements = (text: string, isWanted: boolean) =>
  useSuggestions<NpSettlement>(text, (query) =>
    isWanted && query.length >= LEAST ? `/api/np/settlements?q=${inQuery(query)}` : null,
  )
/** A settlement has streets of its own; a town from an order's address is asked by its ref. */
export const useNpStreets = (place: { settlement?: string; city?: string } | null, text: string) =>
  useSuggestions<NpStreet>(text, (query) => {
    const street = query.trim()
    if (street.length < LEAST || !(place?.settlement || place?.city)) return null
    return place.settlement
      ? `/api/np/settlement-streets?settlement_ref=${inQuery(place.settlement)}&q=${inQuery(street)}`
      : `/api/np/streets?city_ref=${inQuery(place.city ?? '')}&q=${inQuery(street)}`
  })
