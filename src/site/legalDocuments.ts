/*
 * Joins each legal key with its title and text; the `Record` type makes a new key without a
 * document a type error.
 */
import type { LegalKey } from './legal/keys'
import { OFFER } from './legal/offer'
import { PRIVACY } from './legal/privacy'

export interface LegalDocument {
  title: string
  /** In the line markup that `LegalText` reads. */
  content: string
}

export const LEGAL_DOCUMENTS: Readonly<Record<LegalKey, LegalDocument>> = {
  offer: { title: 'Договір оферти', content: OFFER },
  privacy: { title: 'Політика конфіденційності', content: PRIVACY },
}
