/*
 * Pins down the order of the rules in routing.ts with tables of addresses. The first table covers
 * chooseRoot, the rest run chooseView against the real PUBLIC_PAGES, so a change to a pattern
 * there can fail tests here.
 */
import { describe, expect, test } from 'vitest'
import { PUBLIC_PAGES } from './publicPages'
import { chooseRoot, chooseView } from './routing'

/**
 * URL needs a base to parse a bare path; the host plays no part, since just the path and the query
 * are handed on.
 */
const at = (address: string) => {
  const { pathname, search } = new URL(address, 'https://kordyx.test')
  return { pathname, search }
}
/**
 * A signed-in person who is neither blocked nor impersonated.
 */
const member = { access_blocked: null, impersonated: false }

// /drop/abc stands here twice to show precedence: the native shell wins over the dropper's path,
// and that path wins over a token.
describe('the face of a page load', () => {
  test.each([
    // address, in the native shell, with a token, face
    ['/drop/abc', true, false, 'phone'],
    ['/?native=1', false, true, 'phone'],
    ['/?native=0', false, false, 'landing'],
    ['/drop/abc', false, true, 'dropper'],
    ['/', false, false, 'landing'],
    ['/', false, true, 'workspace'],
    ['/?auth=clerk', false, false, 'workspace'],
    ['/?auth_token=', false, false, 'workspace'],
    ['/?author=me', false, false, 'landing'],
    ['/login', false, false, 'workspace'],
    ['/privacy', false, false, 'workspace'],
  ])('%s', (address, isNative, hasToken, face) => {
    expect(chooseRoot(at(address), isNative, hasToken)).toBe(face)
  })
})

// Sign-in paths are compared exactly, so /login/ with its slash falls through to the landing page.
// /Privacy does too, as that pattern minds capitals, and /pay/a-b because a payment code has no
// hyphen.
describe('the gate', () => {
  test.each([
    ['/', 'landing', 'workspace'],
    ['/anything', 'landing', 'workspace'],
    ['/?token=x', 'signIn', 'workspace'],
    ['/login', 'signIn', 'workspace'],
    ['/signup', 'signIn', 'workspace'],
    ['/login/', 'landing', 'workspace'],
    ['/connect-ai', 'signIn', 'consent'],
    ['/reset-password?token=x', 'signIn', 'signIn'],
    ['/verify-email', 'signIn', 'signIn'],
    ['/blog/news', 'landing', 'workspace'],
    ['/Privacy', 'landing', 'workspace'],
    ['/pay/a-b', 'landing', 'workspace'],
  ])('%s: %s for visitors, %s for members', (address, forVisitors, forMembers) => {
    expect(chooseView(at(address), null, PUBLIC_PAGES).kind).toBe(forVisitors)
    expect(chooseView(at(address), member, PUBLIC_PAGES).kind).toBe(forMembers)
  })

  test('a blocked account is kept out, the operator acting in it is not, and public pages stay open', () => {
    const blocked = { access_blocked: 'admin_blocked', impersonated: false } as const
    expect(chooseView(at('/'), blocked, PUBLIC_PAGES).kind).toBe('blocked')
    // The account is still blocked here; the impersonation alone changes the outcome.
    expect(chooseView(at('/'), { ...blocked, impersonated: true }, PUBLIC_PAGES).kind).toBe('workspace')
    expect(chooseView(at('/terms'), blocked, PUBLIC_PAGES).kind).toBe('public')
  })

  test.each([
    ['/S/My-Shop/', { slug: 'My-Shop' }],
    ['/compare/KeyCRM', { slug: 'keycrm' }],
    ['/integrations/vchasno-kasa', {}],
    ['/integrations', {}],
    ['/Integrations/Prom/', { slug: 'prom' }],
    ['/mozhlyvosti', { slug: undefined }],
    ['/mozhlyvosti/Sklad', { slug: 'sklad' }],
    ['/pay/aB3', { code: 'aB3' }],
    ['/blog', { postId: null }],
    ['/blog/12/', { postId: 12 }],
    ['/IBAN/', {}],
  ])('%s hands over %o', (address, props) => {
    // toMatchObject lets the view carry its page entry as well without listing it in the rows.
    expect(chooseView(at(address), member, PUBLIC_PAGES)).toMatchObject({ kind: 'public', props })
  })
})
