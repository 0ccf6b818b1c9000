/*
 * Holds the shape of the product filters and translates them: from the address hash, back to it,
 * and into the server's query. Reading checks values against the known lists, so an edited or
 * outdated address falls back to defaults. The hash and the server query use different parameter
 * names for the same filters, so a new filter has to be added to the reader and to both writers.
 */
import { keysOf } from '@/core/collections'
import { queryOf } from '@/core/query'
import { MODERATION_VERDICTS } from '../adProject'
import { ADS_HUB_PRODUCT_COLUMNS, type ProductColumn } from '../hubRecords'

export const MARGINS = ['0', '30', '40', '50', '60']

export interface Sorting {
  sort: ProductColumn | ''
  dir: 'asc' | 'desc'
}
export interface ProductFilters extends Sorting {
  q: string
  isInStock: boolean
  margin: string
  mod: string
}

/**
 * An unknown column gives no sorting, and dir then returns to 'desc' whatever was asked: ('other',
 * 'asc') becomes '' and 'desc'. With a known column, anything but 'asc' means descending.
 */
export function sortingOf(key: string | null | undefined, dir: string | null | undefined): Sorting {
  const sort = keysOf(ADS_HUB_PRODUCT_COLUMNS).find((column) => column === key) ?? ''
  return { sort, dir: sort && dir === 'asc' ? 'asc' : 'desc' }
}

export function readProductFilters(hash: string): ProductFilters {
  // Drops everything before the question mark: '#adshub/products?q=a' leaves '?q=a'. Without a
  // question mark nothing is left, and all filters take their defaults.
  const query = new URLSearchParams(hash.replace(/^[^?]*/, ''))
  return {
    q: (query.get('q') ?? '').slice(0, 100),
    isInStock: query.get('stock') !== '0',
    margin: MARGINS.find((margin) => margin === query.get('margin')) ?? '0',
    mod: keysOf(MODERATION_VERDICTS).find((verdict) => verdict === query.get('mod')) ?? '',
    ...sortingOf(query.get('sort'), query.get('dir')),
  }
}

export function productsHash({ q, isInStock, margin, mod, sort, dir }: ProductFilters): string {
  // Must mirror readProductFilters: stock is given as '0' only when out-of-stock goods are shown,
  // because the reader takes any other value as in stock.
  const query = queryOf({ q, stock: !isInStock && '0', margin: margin !== '0' && margin, mod, sort, dir: sort && dir })
  return `#adshub/products${query && `?${query}`}`
}

export function productsQuery({ q, isInStock, margin, mod, sort, dir }: ProductFilters, offset: number): string {
  // Unlike the hash, the request states in_stock both ways. Pages hold up to 30 rows, and offset
  // is the number of rows to skip.
  const page = { offset: String(offset), limit: '30', in_stock: isInStock ? '1' : '0' }
  return `q=${encodeURIComponent(q)}&${queryOf({ ...page, min_margin: margin !== '0' && margin, moderation: mod, sort, dir: sort && dir })}`
}

/** Descending, ascending, and then the server's order again. */
export function nextSorting({ sort, dir }: Sorting, column: ProductColumn): Sorting {
  if (sort !== column) return { sort: column, dir: 'desc' }
  return dir === 'desc' ? { sort, dir: 'asc' } : { sort: '', dir: 'desc' }
}
