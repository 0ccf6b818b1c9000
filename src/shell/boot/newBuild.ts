import { useEffect } from 'react'
import { getToken } from '@/core/api/browserSession'
import { HOUR, MINUTE } from '@/core/durations'
import { carryKept } from '@/core/kept'
import { leavePage } from '@/core/leavePage'
import { hasUnsaved } from '@/core/unsaved'
import { readStartPage } from './startData'

/** Open layers that a reload would take away from somebody. */
export const BLOCKING_SELECTORS = [
  '.lg-backdrop',
  '.lg-fullscreen',
  '.kx-order-panel',
  '[role="dialog"]',
  '[aria-modal="true"]',
]

const SECOND = 1000
const IDLE = 20 * SECOND
const LONG_IDLE = 30 * MINUTE
const LONG_PENDING = 4 * HOUR

interface ReloadFacts {
  now: number
  lastActivity: number
  pendingSince: number
  /** Something is open, focused or unsent. */
  busy: boolean
  /** A job runs that a reload would destroy. */
  hardBusy: boolean
}
export function shouldReloadNow({ now, lastActivity, pendingSince, busy, hardBusy }: ReloadFacts): boolean {
  if (hardBusy) return false
  const idle = now - lastActivity
  if (now - pendingSince >= LONG_PENDING && idle >= LONG_IDLE) return true
  return !busy && idle >= IDLE
}

const isHardBusy = (win: Window) => (win.__kxBusy ?? 0) > 0

/** A dialog that carries none of the known classes still covers the page. */
export function hasBlockingOverlay(doc: Document, win: Window): boolean {
  return [...doc.body.querySelectorAll<HTMLElement>('*')].some((element) => {
    const style = win.getComputedStyle(element)
    if (style.position !== 'fixed' || !(Number(style.zIndex) >= 40)) return false
    if (style.display === 'none' || style.visibility === 'hidden') return false
    const { width, height } = element.getBoundingClientRect()
    return width >= 0.9 * win.innerWidth && height >= 0.25 * win.innerHeight
  })
}

export function isUserBusy(doc: Document, win: Window): boolean {
  if (isHardBusy(win) || hasUnsaved()) return true
  const focused = doc.activeElement
  if (focused?.matches('input, textarea, select') || (focused as HTMLElement | null)?.isContentEditable) return true
  if (doc.querySelector(BLOCKING_SELECTORS.join())) return true
  if (doc.body.matches('.kx-sheet-open, .has-fullscreen-modal')) return true
  if ([...doc.querySelectorAll('textarea')].some((field) => field.value.trim())) return true
  return hasBlockingOverlay(doc, win)
}

/** The names of a page's own scripts: each build has others. */
export function buildSignature(addresses: Iterable<string>): string {
  const files = new Set<string>()
  for (const address of addresses) {
    const file = /assets\/[\w.-]+/.exec(address)?.[0]
    if (file) files.add(file)
  }
  return [...files].sort().join()
}
const scriptsOf = (html: string) =>
  [...html.matchAll(/<script\b[^>]*?\ssrc=["']?([^"'\s>]+)/gi)].map((match) => match[1] ?? '')
export const signatureOfPage = (html: string) => buildSignature(scriptsOf(html))

const loadedScripts = () => [...document.scripts].map((script) => script.src).filter((src) => src.includes('/assets/'))
export const loadedBuild = () => buildSignature(loadedScripts())

/** Whether another build than the loaded one is out; not when the start page can't be read. */
export async function isReplaced(loaded: string): Promise<boolean> {
  const html = await readStartPage(`/?_chk=${Date.now()}`).catch(() => null)
  const current = signatureOfPage(html ?? '')
  return current !== '' && loaded !== '' && current !== loaded
}

const ROBOT = /bot|crawl|spider|slurp|lighthouse|headless/i

/** Notices that another build is out, and reloads once that takes nothing away from anybody. */
export function startNewBuildWatcher() {
  const loaded = loadedBuild()
  let pendingSince: number | null = null
  let lastActivity = Date.now()
  let isReloading = false
  for (const name of ['pointerdown', 'keydown', 'wheel', 'touchstart'])
    window.addEventListener(name, () => (lastActivity = Date.now()), { capture: true, passive: true })

  const mayAct = () =>
    !isReloading && document.visibilityState === 'visible' && !ROBOT.test(navigator.userAgent) && getToken() !== null

  function tryReload() {
    const now = Date.now()
    // Looking for open layers goes through the whole page: only when the rest allows a reload.
    if (pendingSince === null || !mayAct() || now - lastActivity < IDLE) return
    const hardBusy = isHardBusy(window)
    const busy = isUserBusy(document, window)
    // However long nobody has touched it: a form that was left half filled is not given up for a new build.
    if (!shouldReloadNow({ now, lastActivity, pendingSince, busy, hardBusy }) || !carryKept()) return
    isReloading = true
    const address = new URL(location.href)
    address.searchParams.set('_v', String(now))
    leavePage(() => location.replace(address))
  }
  async function check() {
    if (!mayAct() || isHardBusy(window)) return
    if (pendingSince === null && (await isReplaced(loaded))) pendingSince ??= Date.now()
    tryReload()
  }
  setTimeout(check, 4 * SECOND)
  setInterval(check, 90 * SECOND)
  setInterval(tryReload, 10 * SECOND)
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') void check()
  })
  window.addEventListener('focus', check)
}

const ENTRY = /\/assets\/index-[\w-]+\.js/

/**
 * Somebody who comes back to the tab gets the new build at once, unless something is open or unsent. A guest never does:
 * what a buyer has put into a storefront's cart lives as long as the page.
 */
export function useVisibleBuildCheck() {
  useEffect(() => {
    const loaded = loadedScripts().find((src) => ENTRY.test(src))
    if (!loaded) return
    async function check() {
      if (document.visibilityState !== 'visible' || getToken() === null) return
      const current = ENTRY.exec((await readStartPage('/').catch(() => null)) ?? '')?.[0]
      if (current && !loaded?.includes(current) && !isUserBusy(document, window)) leavePage()
    }
    document.addEventListener('visibilitychange', check)
    return () => document.removeEventListener('visibilitychange', check)
  }, [])
}
