/** What a page does before it loads itself anew. `beforeReload.ts` fills this in, once the first screen is drawn. */
export const reloading: {
  /** Stores what is kept for the next page. False: it can't go along. */
  carry?: (kept: ReadonlyMap<string, unknown>) => boolean
  /** Whose texts these are: his session may be gone by the time they are carried along. */
  writer?: number
  newVersion?: string
  tellSessionOver?: () => void
  tellMissingPart?: (problem: unknown) => void
} = {}
