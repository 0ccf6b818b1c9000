/*
 * Checks the two pure decisions behind a reload for a new build: whether the moment allows it, and
 * whether two lists of scripts mean the same build.
 */
import { expect, test } from 'vitest'
import { buildSignature, shouldReloadNow, signatureOfPage } from './newBuild'

const MINUTE = 60_000
const now = 10 * 60 * MINUTE

// The rows sit on the limits: 20 seconds idle when nothing is open, or 30 minutes idle with 240
// pending even when busy. A running job outweighs both.
test.each([
  // idle, pending, busy, hard busy, reload
  [19_999, MINUTE, false, false, false],
  [20_000, 0, false, false, true],
  [20_000, 0, true, false, false],
  [30 * MINUTE, 239 * MINUTE, true, false, false],
  [30 * MINUTE, 240 * MINUTE, true, false, true],
  [30 * MINUTE - 1, 240 * MINUTE, true, false, false],
  [300 * MINUTE, 300 * MINUTE, true, true, false],
])('idle for %i ms, pending for %i ms, busy %s, job %s: %s', (idle, pending, busy, hardBusy, expected) => {
  const facts = { now, lastActivity: now - idle, pendingSince: now - pending, busy, hardBusy }
  expect(shouldReloadNow(facts)).toBe(expected)
})

test('a build is known by the names of its scripts, in any order', () => {
  const page = `<link href="/assets/style-1.css"><script>let src="/assets/no.js"</script>
    <script type="module" crossorigin src="/assets/index-B_1.js"></script>
    <script src='https://cdn.test/assets/a.js?x=1' defer></script><script src="/assets/a.js"></script>`
  // The stylesheet and the inline script have no script `src` and drop out; both `a.js` addresses
  // shrink to one name, and sorting puts it first.
  expect(signatureOfPage(page)).toBe('assets/a.js,assets/index-B_1.js')
  expect(buildSignature(['https://kordyx.test/assets/index-B_1.js', '/assets/a.js'])).toBe(signatureOfPage(page))
  expect(signatureOfPage('<h1>502</h1>')).toBe('')
})
