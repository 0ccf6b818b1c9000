/*
 * Checks which request saveTopic sends for each pairing of id and text, with a stubbed fetch that
 * records method and address.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { saveTopic } from './textsData'

// The stub replaces a global, so it would otherwise outlive its case.
afterEach(() => vi.unstubAllGlobals())

test.each([
  ['a new topic', undefined, 'Рік', ['POST /api/knowledge-base']],
  ['one that a colleague has deleted, and that is to stay so', undefined, '', []],
  ['a changed one', 7, 'Рік', ['PATCH /api/knowledge-base/7']],
  ['an emptied one', 7, '', ['DELETE /api/knowledge-base/7']],
])('what is sent for %s', async (_, id, text, requests) => {
  const sent: string[] = []
  vi.stubGlobal('fetch', async (address: string, { method }: RequestInit) => {
    sent.push(`${method} ${address}`)
    // A response body can be read only once, so each call gets a fresh one.
    return Response.json({})
  })
  await saveTopic('Гарантія', { id, text, isUsed: true })
  expect(sent).toEqual(requests)
})
