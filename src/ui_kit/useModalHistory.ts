import { useLayoutEffect, useRef } from 'react'
import { isLeavingPage } from '@/core/leavePage'

interface BackEntry {
  id: string
  /** Answers false when the dialog stays open after all. */
  close: () => unknown
  /** A history step has closed it: its entry is behind us already. */
  isClosing: boolean
  isReleased: boolean
}
/** One entry per open fullscreen dialog, newest last. */
export const MODAL_BACK_STACK: BackEntry[] = []

/** Closed in this very moment; what opens in the same moment takes over its history entry. */
let leaving: BackEntry | null = null
/** A step back of our own is on its way: an entry pushed before it arrives would be the one that is lost. */
let isSteppingBack = false
let waiting: BackEntry[] = []

function attempt(work: () => void) {
  try {
    work()
  } catch {}
}
const currentId = () => (history.state as { lgModal?: string } | null)?.lgModal

/** Leads to another page. The entry of a dialog over this one is taken over: Back shall not stop at it. */
export const openAddress = (hash: string) => location[currentId() ? 'replace' : 'assign'](hash)

function write(entry: BackEntry, how: 'pushState' | 'replaceState') {
  // What the entry below says of its page holds under the dialog too: after a reload nothing else knows it.
  const under = currentId() ? history.state.under : location.hash
  const state = { ...history.state, under, lgModal: entry.id }
  attempt(() => history[how](state, '', `${location.pathname}${location.search}${entry.id}`))
}

function handleStep() {
  if (isSteppingBack) {
    isSteppingBack = false
    for (const entry of waiting) write(entry, 'pushState')
    waiting = []
    return
  }
  const top = MODAL_BACK_STACK.at(-1)
  if (!top || currentId() === top.id) return
  MODAL_BACK_STACK.pop()
  top.isClosing = true
  let isKept = false
  attempt(() => {
    isKept = top.close() === false
  })
  // An owner may ask about unsaved text and stay: the next Back has to find the dialog again.
  const stay = () => {
    if (top.isReleased) return
    top.isClosing = false
    MODAL_BACK_STACK.push(top)
    write(top, 'pushState')
  }
  if (isKept) stay()
  else setTimeout(stay)
}

let isInstalled = false
/** Back closes the topmost fullscreen dialog; each further Back the next one. */
export function installModalBackHandler() {
  if (isInstalled) return
  isInstalled = true
  window.addEventListener('popstate', handleStep)
}

function holdHistoryEntry(close: BackEntry['close']): () => void {
  installModalBackHandler()
  const id = `#m${Date.now()}${Math.random().toString(36).slice(2, 6).padEnd(4, '0')}`
  const entry: BackEntry = { id, close, isClosing: false, isReleased: false }
  MODAL_BACK_STACK.push(entry)
  if (leaving) write(entry, 'replaceState')
  else if (isSteppingBack) waiting.push(entry)
  else write(entry, 'pushState')
  leaving = null
  return () => {
    entry.isReleased = true
    const place = MODAL_BACK_STACK.indexOf(entry)
    if (place >= 0) MODAL_BACK_STACK.splice(place, 1)
    waiting = waiting.filter((one) => one !== entry)
    if (entry.isClosing || isLeavingPage() || currentId() !== entry.id) return
    leaving = entry
    queueMicrotask(() => {
      if (leaving !== entry) return
      leaving = null
      // A page that the same press has opened has taken the entry over.
      if (currentId() !== entry.id) return
      isSteppingBack = true
      attempt(() => history.back())
    })
  }
}

/** Ties one dialog to one history entry while `isActive`. */
export function useModalHistory(isActive: boolean, close: BackEntry['close'] | undefined) {
  const latest = useRef(close)
  latest.current = close
  // Before the dialog can be seen: a Back that comes sooner than its entry would lead away from what lies under it.
  useLayoutEffect(() => {
    if (isActive) return holdHistoryEntry(() => latest.current?.())
  }, [isActive])
}
