/** What stands in a request's body: anything may, so only what has the right type counts. */
export const textOf = (value: unknown, longest?: number): string =>
  typeof value === 'string' ? value.trim().slice(0, longest) : ''
export const numberOf = (value: unknown): number | null =>
  typeof value === 'number' && Number.isFinite(value) ? value : null
