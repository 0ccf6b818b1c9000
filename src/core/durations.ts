// A file of their own: the start needs them, and nothing else of `time.ts`.
export const MINUTE = 60_000
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR
