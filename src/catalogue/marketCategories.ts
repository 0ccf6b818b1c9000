/** A category of Prom's or Rozetka's catalogue. */
export interface CategoryRecord {
  id: number
  name: string
  /** Where it stands in the catalogue. */
  path?: string
}

/** A section of the seller's site at Prom. */
export interface PromGroupRecord {
  id: number
  name: string
  parent_id: number | null
}

/** A supplier's category among the chosen offers, and where they would go at the marketplace. */
export interface CategoryMatchRecord {
  category: string | null
  count: number
  prom?: CategoryRecord | null
  rozetka?: CategoryRecord | null
}
