import { useEffect, useRef, useState } from 'react'
import { changeOnboarding, useOnboarding } from '@/assistant/onboardingData'
import { errorText } from '@/core/api/failures'
import { sendEvent, useKordyxEvent, whileBusy } from '@/core/events'
import { dropKept, neverCarried, readKept, writeKept } from '@/core/kept'
import { storedUser } from '@/core/session'
import type { ShellContext } from '@/core/shell'
import type { ShopRecord } from '@/core/shop'
import { NewShop } from '../newShop'
import { openShopSettings } from '../openShops'
import { readShops } from '../shopsData'
import { connectShop } from './connect'
import { useAccount } from './startData'
import {
  type Choice,
  EMPTY_DRAFT,
  hasText,
  likelyChoice,
  type OtherMarket,
  pathOf,
  type SiteEngine,
  type WizardDraft,
  withChoice,
  withEngine,
  withOther,
} from './wizard'

const CHOICES: readonly string[] = ['prom', 'rozetka', 'site', 'none', 'other'] satisfies Choice[]

/** Messengers, banks and carriers too: the seller goes on from there. */
const hasConnection = (shop: ShopRecord) =>
  Object.entries(shop).some(([name, value]) => /^has_|_connected$/.test(name) && value === true)

/** So long it is to be seen that it has worked, before the next screen comes. */
const SEEN_MS = 700
/** Longer than leaving for another site takes: whoever comes back with "Back" can press again. */
const LEAVING_MS = 5_000

/** A token that was pasted waits while the seller looks at another page. */
const KEPT = neverCarried('connect-shop')

export interface Leading extends Pick<ShellContext, 'setPage'> {
  /** While on, the wizard stays although a shop exists: one that it made itself still awaits its keys. */
  onHold: (isHeld: boolean) => void
}

/** What the seller has filled in, and the one button. */
export function useWizard({ onHold, setPage }: Leading) {
  const seller = useAccount()?.signup_seller ?? storedUser()?.signup_seller
  const answer = useOnboarding().data?.answers?.has_shop
  const [draft, setDraft] = useState(
    () => readKept<WizardDraft>(KEPT) ?? withChoice(EMPTY_DRAFT, likelyChoice(answer, seller) ?? 'prom'),
  )
  const [isBusy, setBusy] = useState(false)
  const [message, setMessage] = useState<{ ok: boolean; text: string } | null>(null)
  const [shop] = useState(() => new NewShop({ isFirst: true }))
  const isRunning = useRef(false)
  /** Once the seller has chosen or typed something, answers that come late change nothing. */
  const isTouched = useRef(readKept(KEPT) !== undefined)
  const path = pathOf(draft)
  const latestPath = useRef(path)
  latestPath.current = path

  // Back from the settings, where the shop may have got its keys, or been deleted.
  useEffect(() => {
    if (!shop.isBegun) return
    readShops().then(
      (shops) => {
        shop.lookInto(shops)
        if (shops.some(hasConnection)) onHold(false)
      },
      () => {},
    )
  }, [shop, onHold])

  useEffect(() => {
    const likely = likelyChoice(answer, seller)
    if (likely && !isTouched.current) setDraft((now) => (now.choice === likely ? now : withChoice(now, likely)))
  }, [answer, seller])

  const change = (next: (now: WizardDraft) => WizardDraft) => {
    isTouched.current = true
    setMessage((now) => (now?.ok ? now : null))
    const changed = next(draft)
    setDraft(changed)
    writeKept(KEPT, hasText(changed) ? changed : undefined)
  }
  const choose = (choice: Choice) => change((now) => withChoice(now, choice))
  useKordyxEvent('wizard-mkt', (choice) => {
    if (CHOICES.includes(choice)) choose(choice as Choice)
  })

  async function send() {
    if (isRunning.current || message?.ok) return
    isRunning.current = true
    setBusy(true)
    setMessage(null)
    onHold(true)
    try {
      const next = await whileBusy(connectShop(path, draft, shop))
      dropKept(KEPT)
      // Else the first steps would go on asking for a marketplace.
      if (path === 'none') void changeOnboarding({ answer: { has_shop: 'none' } })
      if ('leaveTo' in next) {
        location.assign(next.leaveTo)
        setTimeout(() => setBusy(false), LEAVING_MS)
        return
      }
      if ('firstSync' in next) {
        setBusy(false)
        setMessage({ ok: true, text: next.text ?? '' })
        sendEvent('first-sync', next.firstSync)
      } else setPage(next.page)
      shop.show()
      setTimeout(() => onHold(false), SEEN_MS)
    } catch (problem) {
      setBusy(false)
      if (latestPath.current === path) setMessage({ ok: false, text: errorText(problem) })
      // A shop without its keys is no reason to take the wizard away, and what was typed with it.
      if (!shop.isBegun) onHold(false)
    } finally {
      isRunning.current = false
    }
  }

  return {
    draft,
    path,
    isBusy,
    message,
    choose,
    chooseOther: (other: OtherMarket) => change((now) => withOther(now, other)),
    chooseEngine: (engine: SiteEngine) => change((now) => withEngine(now, engine)),
    set: (fields: Partial<WizardDraft>) => change((now) => ({ ...now, ...fields })),
    send,
    /** A shop that a refused key has left behind is the one to go on with. */
    openSettings: () => openShopSettings(shop.id),
  }
}
export type Wizard = ReturnType<typeof useWizard>
