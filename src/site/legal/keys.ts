export type LegalKey = 'offer' | 'privacy'

/** The document that an address asks for: by its hash, or by `legal`, as the sign-in screen's consent links do. */
export function legalKeyOf({ hash, search }: Pick<Location, 'hash' | 'search'>): LegalKey | null {
  if (hash === '#offer') return 'offer'
  if (hash === '#privacy') return 'privacy'
  const asked = new URLSearchParams(search).get('legal')
  if (asked === 'terms') return 'offer'
  return asked === 'privacy' ? 'privacy' : null
}
