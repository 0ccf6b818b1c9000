import { escapeHtml } from '@/core/format'
import { hashOf } from '../core/secrets'

/** XML has no way to write control characters. */
export const xmlText = (value: unknown) => escapeHtml(value).replace(/(?![\t\n\r])\p{Cc}/gu, '')
export const tag = (name: string, value: unknown) =>
  value === null || value === undefined || value === '' ? '' : `<${name}>${xmlText(value)}</${name}>`

export const pictureTags = (addresses: readonly string[], origin: string) =>
  addresses.map((address) => tag('picture', address.startsWith('/') ? origin + address : address))

/** Whoever imports the list notes once which of his groups this number means: it may not follow from the other goods. */
const groupId = (name: string) => Number.parseInt(hashOf(name).slice(0, 7), 16)
export const groupTag = (category: string | null | undefined) => tag('categoryId', groupId(category || OTHER_GROUP))
export const groupsOf = (goods: readonly { category?: string | null }[]) => [
  ...new Set(goods.map(({ category }) => category || OTHER_GROUP)),
]
const OTHER_GROUP = 'Інші товари'

/** A price list in the YML format. */
export const ymlCatalog = (shop: string | undefined, groups: readonly string[], offers: readonly string[], now: Date) =>
  [
    '<?xml version="1.0" encoding="UTF-8"?>',
    `<yml_catalog date="${now.toISOString().slice(0, 16).replace('T', ' ')}"><shop>`,
    tag('name', shop),
    '<currencies><currency id="UAH" rate="1"/></currencies>',
    '<categories>',
    ...groups.map((name) => `<category id="${groupId(name)}">${xmlText(name)}</category>`),
    '</categories><offers>',
    ...offers,
    '</offers></shop></yml_catalog>',
  ]
    .filter(Boolean)
    .join('\n')
