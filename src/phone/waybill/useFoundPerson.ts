import { useRef } from 'react'
import type { NpParsedRecipient } from '@/waybills/waybillsContract'

export interface PersonFields {
  /** As it stands in the form. */
  person: { name: string; phone: string }
  onPerson: (person: { name?: string; phone?: string }) => void
}

/** Fills in who was found in a text. What somebody types while it is taken apart stays theirs. */
export function useFoundPerson({ person, onPerson }: PersonFields) {
  const latest = useRef(person)
  latest.current = person
  return ({ name, phone }: NpParsedRecipient) => {
    const now = latest.current
    onPerson({
      ...(name && now.name === person.name && { name }),
      ...(phone && now.phone === person.phone && { phone }),
    })
  }
}
