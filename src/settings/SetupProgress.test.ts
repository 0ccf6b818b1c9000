/*
 * Renders the card to static markup with the shops preset in SWR's fallback, then reads the
 * percentage from the first bold element. The cases cover partial progress, none, no shops and
 * everything done.
 */
import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { SWRConfig } from 'swr'
import { expect, test } from 'vitest'
import { SetupProgress } from './SetupProgress'

test.each([
  [[{ has_prom: true }, { has_np: true }], '40%'],
  [[{}], '0%'],
  [undefined, undefined],
  [
    [
      { has_rozetka: true, has_np: true },
      { has_telegram_bot: true, has_fiscal: true, has_sms: true },
    ],
    undefined,
  ],
])('the shops %j are set up to %s', (shops, percent) => {
  const value = { fallback: { '/api/shops': { shops } } }
  const html = renderToStaticMarkup(createElement(SWRConfig, { value }, createElement(SetupProgress)))
  // A card that renders nothing gives no match, so undefined means it is hidden.
  expect(/<b>(.*?)<\/b>/.exec(html)?.[1]).toBe(percent)
})
