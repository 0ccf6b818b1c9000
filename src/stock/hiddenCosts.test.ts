/*
 * Renders four parts of the stock screen to static markup for a user whose hidden_fields contain
 * 'cogs', and checks that costs appear nowhere. The same user is also given no question about a
 * loss.
 */
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { SWRConfig } from 'swr'
import { expect, test, vi } from 'vitest'
import { StockMovements } from './details/StockMovements'
import { StockTiles } from './list/StockTiles'
import { lossQuestion } from './lossQuestion'
import { StockCost, StockValue } from './row/rowCells'
import type { MasterStockRecord, StockListResponse } from './stock'

// The kit asks for it as it loads.
vi.hoisted(() => {
  // Imports run before ordinary statements of a module, so stubs set outside vi.hoisted would come
  // too late.
  vi.stubGlobal('window', { matchMedia: () => ({ matches: true }) })
  vi.stubGlobal('location', new URL('https://kordyx.test'))
})

// 77 stands for a server that still sends the cost, null for one that withholds it. Both must look
// the same on screen.
test.each([77, null])('who may not see costs is shown none and asked for none where the server says %j', (cost) => {
  const permissions = { sections: ['stock'], actions: ['stock_edit'], hidden_fields: ['cogs'] }
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => (key === 'kordyx_user' ? JSON.stringify({ is_sub: true, permissions }) : null),
  })
  const it = { sku: 'VSH', cost_price: cost, stock_value: cost ?? 0 } as MasterStockRecord
  const totals = { value_cost: cost ?? 0, dead_value_cost: cost ?? 0, units: 5, value_retail: 9, value_rozetka: 9 }
  const list = { counts: {}, total: 1, totals } as StockListResponse
  // Static rendering runs no effects, so the data must be there at once. The keys have to match
  // the addresses that StockMovements reads, or its rows stay undrawn.
  const answers = {
    '/api/master-stock/VSH/ledger?limit=200': { items: [{ id: 1, source: 'api', delta: 5, qty_after: 5 }] },
    '/api/batches?sku=VSH': [{ id: 1, qty_total: 5, qty_remaining: 5, unit_cost: cost, currency: 'UAH' }],
  }
  const drawn = [
    createElement(SWRConfig, { value: { fallback: answers } }, createElement(StockMovements, { sku: 'VSH' })),
    createElement(StockTiles, { list, isMobile: false, filter: 'all', onFilter: vi.fn() }),
    createElement(StockValue, { it }),
    createElement(StockCost, { it, onSetCost: vi.fn() }),
  ].map((part) => renderToStaticMarkup(part))
  // These two checks prove that the tiles and the batch were drawn, so the absence tested below
  // can't come from empty markup.
  expect(drawn.join('')).toContain('<span class="kx-kpi-num">—</span>')
  expect(drawn.join('')).toContain('5/5')
  expect(lossQuestion(1, it)).toBeNull()
  // 385 is 5 units at 77, so a total that gives the cost away fails as well. The words are the
  // invitation to enter a cost.
  expect(drawn.join('')).not.toMatch(/77|385|Вказати собівартість/)
})
