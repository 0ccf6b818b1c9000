import { useState } from 'react'
import { readJson, writeJson } from '@/core/storage'

export interface SavedRequisites {
  name: string
  code: string
  iban: string
  purpose: string
}
const MOST_STORED = 6

const isRequisites = (one: Partial<SavedRequisites> | null): one is SavedRequisites =>
  [one?.name, one?.code, one?.iban].every((text) => typeof text === 'string')

function readSaved(): SavedRequisites[] {
  const stored = readJson('kx_iban_saved_v1')
  return Array.isArray(stored) ? stored.filter(isRequisites) : []
}

/** What this device remembers of its receivers, the newest first. */
export function useSavedRequisites() {
  const [saved, setSaved] = useState(readSaved)
  function keep(list: SavedRequisites[]) {
    setSaved(list)
    writeJson('kx_iban_saved_v1', list.slice(0, MOST_STORED))
  }
  // Read anew: another tab may have remembered one meanwhile.
  const without = (iban: string) => readSaved().filter((one) => one.iban !== iban)
  return {
    saved,
    remember: (requisites: SavedRequisites) => keep([requisites, ...without(requisites.iban)]),
    forget: (iban: string) => keep(without(iban)),
  }
}
