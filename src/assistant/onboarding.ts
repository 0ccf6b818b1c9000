/**
 * Describes the first steps of a new account: their titles, the state that the server reports, the
 * changes that can be sent back, and the progress shown to the seller. The server's step ids are
 * plain strings, so they are checked against the titles before use. The lists of ids decide which
 * steps count and which may be skipped; 'intro' and 'wow' are in neither.
 */
export const ONBOARDING_STEP_TITLES = {
  intro: 'Знайомство',
  connect: 'Підключення',
  wow: 'Перші дані',
  rozetka: 'Розетка',
  np: 'Нова Пошта',
  np_sender: 'Відправник',
  payments: 'Оплати',
  automation: 'Автоматика',
}
export type OnboardingStep = keyof typeof ONBOARDING_STEP_TITLES

/** The steps that count as progress. */
export const ONBOARDING_STEP_IDS: readonly string[] = [
  'connect',
  'rozetka',
  'np',
  'np_sender',
  'payments',
  'automation',
]
/** The steps that may be skipped. */
export const SETUP_STEP_KEYS: readonly string[] = ['rozetka', 'np', 'np_sender', 'payments', 'automation']

export interface OnboardingState {
  /** Whether the assistant leads this account through its first steps. */
  eligible: boolean
  current?: string | null
  steps?: { id: string; done?: boolean; skipped?: boolean }[]
  has?: { shop: boolean; prom: boolean; rozetka: boolean }
  context?: {
    name?: string
    products?: number
    orders?: number
    phone?: string
    signup_seller?: string | null
    has_app_ios?: boolean
  }
  answers?: { mode?: string; has_shop?: string }
  tour?: 'done' | 'later'
  /** Scenes that the seller has dismissed. */
  seen?: string[]
  /** Quiet mode. */
  hidden?: boolean
  callback?: { label: string } | null
}

export type OnboardingChange =
  | { answer: { mode: string } | { has_shop: string } }
  | { tour: 'done' | 'later' }
  | { skip: string }
  | { seen: string }
  | { hidden: boolean }

/**
 * Only own keys pass, so an inherited name such as 'toString' is no step.
 */
const isStep = (id: string): id is OnboardingStep => Object.hasOwn(ONBOARDING_STEP_TITLES, id)
/**
 * Null for an account that isn't led, and also for a step id that this code doesn't know.
 */
export const currentStep = ({ eligible, current }: OnboardingState): OnboardingStep | null =>
  eligible && current && isStep(current) ? current : null

/**
 * 'rozetka' has no line here, so its label comes from secondMarketLabel.
 */
const CHECKLIST_LABELS: Record<string, string> = {
  connect: 'Підключити магазин',
  np: 'Ключ Нової Пошти',
  np_sender: 'Відправник Нової Пошти',
  payments: 'Оплати: monobank чи NovaPay',
  automation: 'Увімкнути автоматику',
}

/**
 * Names the marketplace that is still lacking when exactly one of the two is connected; with both
 * or neither the label stays general.
 */
function secondMarketLabel({ has }: OnboardingState) {
  if (has?.prom && !has.rozetka) return 'Додати Розетку'
  return has?.rozetka && !has.prom ? 'Додати Prom' : 'Ще один майданчик'
}

/** The second marketplace is optional: it counts only once it is there. */
export function onboardingProgress(state: OnboardingState) {
  // Without steps there is no progress to tell, which differs from none done.
  if (!state.steps) return null
  const items = state.steps
    .filter(({ id }) => ONBOARDING_STEP_IDS.includes(id))
    .map(({ id, done = false, skipped = false }) => ({
      id,
      done,
      skipped,
      optional: id === 'rozetka',
      label: CHECKLIST_LABELS[id] ?? secondMarketLabel(state),
    }))
  // With connect done, np skipped and rozetka open, items holds three but counted only two, giving
  // 2 of 2. Once rozetka is done it is 3 of 3.
  const counted = items.filter(({ optional, done }) => !optional || done)
  return { items, done: counted.filter(({ done, skipped }) => done || skipped).length, total: counted.length }
}

export const CALLBACK_WHEN_OPTIONS = [
  ['now', 'Зараз'],
  ['15', 'За 15 хв'],
  ['30', 'За 30 хв'],
  ['at', 'Свій час'],
] as const
export type CallbackWhen = (typeof CALLBACK_WHEN_OPTIONS)[number][0]
