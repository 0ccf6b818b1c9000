import { escapeHtml } from '@/core/format'

/** XML has no way to write control characters. */
export const xmlText = (value: unknown) => escapeHtml(value).replace(/(?![\t\n\r])\p{Cc}/gu, '')
export const tag = (name: string, value: unknown) =>
  value === null || value === undefined || value === '' ? '' : `<${name}>${xmlText(value)}</${name}>`

export const pictureTags = (addresses: readonly string[], origin: string) =>
  addresses.map((address) => tag('picture', address.startsWith('/') ? origin + address : address))

export const OTHER_GROUP = 'Інші товари'

/** A price list in the YML format. An offer names its group by the group's place, counted from 1. */
export const ymlCatalog = (shop: string | undefined, groups: readonly string[], offers: readonly string[], now: Date) =>
  [
    '<?xml version="1.0" encoding="UTF-8"?>',
    `<yml_catalog date="${now.toISOString().slice(0, 16).replace('T', ' ')}"><shop>`,
    tag('name', shop),
    '<currencies><currency id="UAH" rate="1"/></currencies>',
    '<categories>',
    ...groups.map((name, place) => `<category id="${place + 1}">${xmlText(name)}</category>`),
    '</categories><offers>',
    ...offers,
    '</offers></shop></yml_catalog>',
  ]
    .filter(Boolean)
    .join('\n')
