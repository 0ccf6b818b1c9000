import { readText, removeKey, writeText } from './storage'

/** The address decides once per load, and the choice stays for later visits; the hash may carry it too. */
function readLanguage(): boolean {
  if (typeof window === 'undefined') return false
  const inHash = new URLSearchParams(location.hash.split('?')[1] ?? '').get('lang')
  const asked = new URLSearchParams(location.search).get('lang') ?? inHash
  if (asked === 'en') writeText('kx_lang', 'en')
  if (asked === 'uk') removeKey('kx_lang')
  return readText('kx_lang') === 'en'
}

export const IS_ENGLISH = readLanguage()
export const pickLang = (ukrainian: string, english: string) => (IS_ENGLISH ? english : ukrainian)
