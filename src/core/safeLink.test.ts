/*
 * Compares only whether each check gives back a link, not which text it returns.
 */
import { expect, test, vi } from 'vitest'
import { safeAppHref, safeHref } from './safeLink'

// Addresses are resolved against location.href, so "/outside/consent" takes its https from here.
vi.stubGlobal('location', { href: 'https://kordyx.test/' })

test.each([
  ['https://a.example/x', true, true],
  ['/outside/consent', true, true],
  ['cursor://anysphere/callback?code=1', false, true],
  ['tg://resolve?domain=bot', false, true],
  ['javascript:alert(1)', false, false],
  [' Java\nScript:alert(1)', false, false],
  ['data:text/html,<script>', false, false],
  ['', false, false],
])('%j is a link to a page: %s, to an application: %s', (address, isPage, isApp) =>
  expect([safeHref(address), safeAppHref(address)].map(Boolean)).toEqual([isPage, isApp]),
)
