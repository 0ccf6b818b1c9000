import { useState } from 'react'
import { userScopedKey } from '@/core/api/browserSession'
import { awaitedHandoff, useHandoff } from '@/core/handoff'
import { tapFeedback } from '@/core/sound'
import { readText, writeText } from '@/core/storage'
import { releaseRows } from '../rowPlaces'
import type { StockSortKey } from '../stock'
import type { NamesLanguage, StockQuery } from '../stockList'

const HIDE_KEYS = { hideZero: 'stock_hide_zero', hideBlocked: 'stock_hide_blocked' } as const
type HideFlag = keyof typeof HIDE_KEYS
const isHidden = (flag: HideFlag) => readText(userScopedKey(HIDE_KEYS[flag])) === '1'

function firstQuery(): StockQuery {
  releaseRows()
  return {
    filter: awaitedHandoff('apply-filter:stock')?.key || 'all',
    search: awaitedHandoff('stock-search')?.q ?? '',
    category: '',
    hideZero: isHidden('hideZero'),
    hideBlocked: isHidden('hideBlocked'),
    page: 1,
    sortKey: 'sku',
    sortDir: 'asc',
  }
}

/** Which rows the screen shows, and in which language. Every change but a turn of the page starts at the first one. */
export function useStockQuery() {
  const [query, setQuery] = useState(firstQuery)
  const [language, setLanguage] = useState<NamesLanguage>(() => (readText('kx_stock_lang') === 'ru' ? 'ru' : 'uk'))
  function change(some: Partial<StockQuery>) {
    releaseRows()
    setQuery((before) => ({ ...before, page: 1, ...some }))
  }

  useHandoff('stock-search', ({ q }) => change({ search: q ?? '' }))
  useHandoff('apply-filter:stock', ({ key }) => {
    if (!key) return
    // What was searched for before would hide what it leads to.
    change({ filter: key, search: '', category: '' })
    requestAnimationFrame(() => window.scrollTo({ top: 0, behavior: 'smooth' }))
  })

  return {
    query,
    language,
    change,
    sortBy(sortKey: StockSortKey) {
      change({ sortKey, sortDir: query.sortKey === sortKey && query.sortDir === 'asc' ? 'desc' : 'asc' })
    },
    hide(flag: HideFlag, isOn: boolean) {
      tapFeedback()
      writeText(userScopedKey(HIDE_KEYS[flag]), isOn ? '1' : '0')
      change({ [flag]: isOn })
    },
    chooseLanguage(chosen: NamesLanguage) {
      tapFeedback()
      writeText('kx_stock_lang', chosen)
      setLanguage(chosen)
    },
  }
}
export type StockView = ReturnType<typeof useStockQuery>
