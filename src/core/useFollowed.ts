import { useState } from 'react'

/** The server's value until another is set here; the next one that the server tells takes its place. */
export function useFollowed<T extends string | number | boolean | null>(stored: T) {
  const [{ value, from }, setState] = useState({ value: stored, from: stored })
  if (from !== stored) setState({ value: stored, from: stored })
  return [value, (value: T) => setState({ value, from: stored })] as const
}
