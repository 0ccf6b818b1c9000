import { SITE_ORIGIN } from '@/core/ownPages'

export interface PageMeta {
  title: string
  description: string
  /** The canonical one, from its "/". */
  path: string
}

export function setPageMeta({ title, description, path }: PageMeta) {
  document.title = title
  const tag =
    document.querySelector<HTMLMetaElement>('meta[name="description"]') ??
    document.head.appendChild(document.createElement('meta'))
  tag.name = 'description'
  tag.content = description
  setCanonical(path)
}

/** The page that all these pages are made of names its own address: a search engine would then list only that one. */
export const setCanonical = (path: string) =>
  document.querySelector('link[rel="canonical"]')?.setAttribute('href', SITE_ORIGIN + path)

const ORDINARY_WORD = /^[A-ZА-ЯІЇЄҐ][a-zа-яіїєґʼ'’]/
const NAME = /^(Direct|Kordyx|Prom|Rozetka|Monobank|NovaPay)/

/** For a phrase that goes on a sentence: names and abbreviations keep their capitals. */
export const lowerFirstUnlessName = (text: string) =>
  ORDINARY_WORD.test(text) && !NAME.test(text) ? text.charAt(0).toLowerCase() + text.slice(1) : text
