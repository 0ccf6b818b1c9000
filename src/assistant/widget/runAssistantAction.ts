/*
 * Turns the code of a button into what it does: the part before the first colon picks an entry of
 * `ACTIONS`, the rest become its arguments. The actions change the panel, store onboarding
 * answers, talk to the chat, or lead to another page by events and handoffs. Those that lead away
 * end in `stepAside`, which closes the panel and may leave a hint on the page. Arguments are
 * checked against known lists or patterns where an action needs a page, a section or an id, and a
 * mismatch mostly ends the action before it has changed anything.
 */
import { type OrdersFilterHandoff, type ShopEditorFocus, sendEvent } from '@/core/events'
import { handOff } from '@/core/handoff'
import { safeHref } from '@/core/safeLink'
import { SHELL_PAGES, type ShellContext } from '@/core/shell'
import { writeSession, writeText } from '@/core/storage'
import { ROUTE_MARKETPLACES } from '@/core/vocab/channels'
import { SETTINGS_SECTIONS, UNLISTED_SECTIONS } from '@/settings/sections'
import type { Chat } from '../chat/useChat'
import type { OnboardingState, OnboardingStep } from '../onboarding'
import { changeOnboarding } from '../onboardingData'
import { AI_CARD_HINT, GUIDE_HINTS, type GuideHint } from '../tour/guideHints'
import { report } from './assistantData'
import type { PanelState, UpdatePanel } from './panelState'

interface Context {
  shell: ShellContext
  state: OnboardingState
  step: OnboardingStep | null
  shopId: number | undefined
  panel: PanelState
  update: UpdatePanel
  chat: Chat
  isNarrow: boolean
}
/** `args` are the code's parts after its kind. They may come from an AI: what is unknown does nothing. */
type Action = (context: Context, args: string[]) => unknown

const pageOf = (name: string | undefined) => SHELL_PAGES.find((page) => page === name)
/**
 * "12" gives 12, while "12a", "-3" and a missing part give 0, so 0 means that there is no id.
 */
const idOf = (text = '') => (/^\d+$/.test(text) ? Number(text) : 0)
const FOCUSES: ShopEditorFocus[] = ['prom', 'rozetka', 'np', 'bank']
/**
 * A kind not listed here is taken as a delivery state: 'refused' becomes `{ delivery: 'refused'
 * }`. 'mono' is listed with nothing in it, so that it is not taken for one.
 */
const ORDER_FILTERS = new Map<string, OrdersFilterHandoff>([
  ['no_ttn', { attention: 'no_ttn' }],
  ['waiting', { status: 'waiting' }],
  ['awaiting_fiscal', { awaitingFiscal: true }],
  ['mono', {}],
])

/** Makes room for what the action has opened; on a wide window the mascot may go on to point at it. */
function stepAside({ update, isNarrow }: Context, hint?: GuideHint) {
  // The hint is copied to make a new object each time: the timer in `useFlight` follows its
  // identity, so a repeated action shows the same hint for its full time again.
  update({ open: false, bubble: null, guideHint: hint && !isNarrow ? { ...hint } : null })
}

/**
 * `Object.hasOwn` keeps inherited names such as 'constructor' from passing as a section.
 */
const openSettings: Action = (context, [section = '']) => {
  if (!SETTINGS_SECTIONS.some(({ key }) => key === section) && !Object.hasOwn(UNLISTED_SECTIONS, section)) return
  stepAside(context)
  sendEvent('open-settings', { section })
}

const openPage: Action = (context, [name]) => {
  const page = pageOf(name)
  if (!page) return
  context.shell.setPage(page)
  // Going to any page from 'wow' counts as having seen it; `isLookingAround` is set first, so the
  // panel knows before the answer is stored.
  if (context.step === 'wow') {
    context.update({ isLookingAround: true })
    void changeOnboarding({ seen: 'wow' })
  }
  stepAside(context)
}

/**
 * 'auto' leads to the automations page whatever the id. Otherwise an id is required, while an
 * unknown card merely opens the shop without a focus.
 */
const openShop: Action = (context, [id, card]) => {
  if (card === 'auto') context.shell.setPage('automations')
  else if (idOf(id))
    sendEvent('open-shops', { shopId: idOf(id), focus: FOCUSES.find((one) => one === card), isErrand: true })
  else return
  stepAside(context)
}

/**
 * Makes an action that needs no arguments in its code: it adds the current shop's id, and with no
 * shop yet leads to the overview.
 */
const inFirstShop =
  (card: string): Action =>
  (context) =>
    context.shopId ? openShop(context, [String(context.shopId), card]) : openPage(context, ['overview'])

const ACTIONS: Record<string, Action> = {
  app({ update }, args) {
    // The code was split at every colon, those of the address included; joining puts them back.
    // `ask` does the same for a question with colons in it.
    const address = safeHref(args.join(':'))
    if (!address) return
    writeText('gb_app_offer', 'done')
    update({ bubble: null })
    window.open(address, '_blank', 'noopener')
  },
  ask: ({ chat }, args) => chat.askAssistant(args.join(':')),
  // `runTask` gets the code with its kind in front again, as in 'do:a:b'.
  do: ({ chat }, args) => chat.runTask(['do', ...args].join(':')),
  reply: ({ update }, [id]) => idOf(id) && update({ mode: 'reply', replyThreadId: idOf(id), open: true }),
  settings: openSettings,
  support(context) {
    stepAside(context)
    sendEvent('open-support')
  },

  // A bare 'tour' means 'start'. Starting opens the panel at once and stores the answer in the
  // background, and only at an 'intro' with no mode chosen, so an earlier choice is not
  // overwritten. 'later' closes the panel only after the change has been awaited.
  async tour({ update, step, state }, [what = 'start']) {
    if (what === 'later') {
      await changeOnboarding({ tour: 'later' })
      update({ open: false })
    } else if (what === 'start') {
      update({ mode: 'tour', tourIndex: 0, open: true })
      if (step === 'intro' && !state.answers?.mode) void changeOnboarding({ answer: { mode: 'tour' } })
    }
  },
  mode: (_, [mode]) => mode && changeOnboarding({ answer: { mode } }),
  // The event waits for the stored answer. 'both' begins with 'prom', and 'want' sends no event,
  // there being no shop to connect yet.
  async ans(_, [has_shop]) {
    if (!has_shop) return
    await changeOnboarding({ answer: { has_shop } })
    if (has_shop !== 'want') sendEvent('wizard-mkt', has_shop === 'both' ? 'prom' : has_shop)
  },
  wizard(context, [choice = '']) {
    sendEvent('wizard-mkt', choice)
    stepAside(context)
  },
  'mobile-ok'({ update }) {
    writeSession('gb_mobile_ok', '1')
    update({ mobileContinue: true })
  },
  // The topic falls back to the current step, then to 'other', so the form is not left without
  // one.
  callback: ({ update, step }, [topic]) => update({ mode: 'callback', callbackTopic: topic || step || 'other' }),
  skip: (_, [skip]) => skip && changeOnboarding({ skip }),
  seen: (_, [seen]) => seen && changeOnboarding({ seen }),
  intro: ({ update }, [what]) => update(what === 'close' ? { introFilm: false } : { introFilm: true, mode: 'step' }),

  // 'orders:refused:rozetka' hands over the delivery filter 'refused', switches to that
  // marketplace if it is a listed one, and leaves the hint 'orders:refused'. An unknown
  // marketplace is ignored and the orders open all the same.
  orders(context, [kind, name]) {
    if (!kind) return
    const marketplace = ROUTE_MARKETPLACES.find((key) => key === name)
    handOff('orders-filter', { ...(ORDER_FILTERS.get(kind) ?? { delivery: kind }), at: Date.now() }, () => {
      if (marketplace) context.shell.setMarketplace(marketplace)
      context.shell.setPage('orders')
    })
    // Its button, at which a wide window's hint points, lies in a menu here.
    if (kind === 'mono' && context.isNarrow) handOff('mono-reconcile', {})
    stepAside(context, GUIDE_HINTS[`orders:${kind}`])
  },
  // 'chats:thread:57' opens thread 57; with an id that is no number, `threadId` is 0 and the
  // unread chats are shown instead.
  chats(context, [kind, id]) {
    const threadId = kind === 'thread' && idOf(id)
    const focus = threadId ? { threadId } : { unread: true }
    handOff('chats-focus', { ...focus, at: Date.now() }, () => context.shell.setPage('chats'))
    stepAside(context, GUIDE_HINTS[threadId ? 'chats:thread' : 'chats:unread'])
  },
  // Both the page and the key are needed, and the handoff's name carries the page, so each page
  // has a filter of its own.
  filter(context, [name, key]) {
    const page = pageOf(name)
    if (!page || !key) return
    handOff(`apply-filter:${page}`, { key }, () => context.shell.setPage(page))
    stepAside(context)
  },
  content(context, [shop, product]) {
    if (!idOf(shop) || !idOf(product)) return
    sendEvent('open-product-content', { shop_id: idOf(shop), product_id: idOf(product) })
    stepAside(context)
  },
  product(context, [marketplace, id]) {
    if (!idOf(id)) return
    sendEvent('open-product', { id: idOf(id), marketplace })
    stepAside(context)
  },
  page: openPage,
  shop: openShop,
  // The argument is a message's id, by which the chat finds the file; with no file there, the
  // panel stays open.
  import_products(context, [message]) {
    const file = context.chat.fileOf(idOf(message))
    if (!file) return
    handOff('import-file', { file, at: Date.now() }, () => context.shell.setPage('stock'))
    stepAside(context)
  },
  ai_card(context) {
    context.shell.setPage('ailisting')
    stepAside(context, AI_CARD_HINT)
  },
  connect_other: (context) => openSettings(context, ['shops']),
  connect_prom: inFirstShop('prom'),
  connect_rozetka: inFirstShop('rozetka'),
  np: inFirstShop('np'),
  payments: inFirstShop('bank'),
  automation: inFirstShop('auto'),
}

/** Every button of the assistant carries a code such as "orders:refused:rozetka"; this carries it out. */
export function runAssistantAction(code: string, context: Context) {
  // Reported before the action runs and for unknown codes too. During the tour the stop's index
  // stands in for the step.
  const { panel, step } = context
  report(panel.mode === 'tour' ? `tour_${panel.tourIndex}` : step, code)
  const [kind = '', ...args] = code.split(':')
  // A code may name any word, so only the table's own keys count: 'toString' would otherwise find
  // an inherited function.
  if (Object.hasOwn(ACTIONS, kind)) ACTIONS[kind]?.(context, args)
}
