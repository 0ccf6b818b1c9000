export interface NpContact {
  Ref: string
  Description?: string
  FirstName?: string
  LastName?: string
  Phones?: string
}

const joined = (...names: (string | undefined)[]) => names.filter(Boolean).join(' ').trim()
export const contactName = ({ Description, FirstName, LastName }: NpContact) =>
  Description || joined(FirstName, LastName)
const keyOf = (contact: NpContact) =>
  `${contactName(contact).toLowerCase().trim()}|${(contact.Phones ?? '').replace(/\D/g, '')}`

/** Each person once, although the cabinet often has them twice; the chosen entry stands for its person. */
export function distinctContacts(contacts: readonly NpContact[], chosenRef: string | null | undefined): NpContact[] {
  const people = new Map<string, NpContact>()
  for (const contact of contacts) {
    const key = keyOf(contact)
    if (!people.has(key) || contact.Ref === chosenRef) people.set(key, contact)
  }
  return [...people.values()]
}

export const contactChoice = (contact: NpContact) => ({
  sender_contact_ref: contact.Ref,
  sender_contact_name: joined(contact.FirstName, contact.LastName) || contact.Description || '',
  sender_phone: contact.Phones ?? '',
})
