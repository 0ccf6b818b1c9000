/*
 * Derives a page record for every compared product but Kordyx itself, with its title and
 * description built from the name.
 */
import { COMPARED_PRODUCTS, type ComparedKey, type ComparedProduct } from './comparison'

export interface ComparePage extends ComparedProduct {
  title: string
  desc: string
}

/**
 * Keyed by plain string so that a slug from the address can be looked up as it is. "keycrm" gives
 * a page, while "kordyx" gives undefined, as any unknown slug does.
 */
export const COMPARE_PAGES: ReadonlyMap<string, ComparePage> = new Map(
  COMPARED_PRODUCTS.filter(({ key }) => key !== 'kordyx').map(({ key, name }): [ComparedKey, ComparePage] => [
    key,
    {
      key,
      name,
      title: `Kordyx vs ${name} — що перевірити, перш ніж обрати (2026)`,
      desc: `Kordyx і ${name} за однаковим списком: маркетплейси, спільний склад, чеки, чати, ШІ й API. Що перевірити, перш ніж обрати.`,
    },
  ]),
)
