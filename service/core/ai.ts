import { actorOf } from './actionLog'
import { accountOf, type Store, storeOf } from './facts'
import { playsIn } from './played'
import { Refusal } from './refusal'

/** One call of an AI, with what it has cost. */
export interface AiUseFacts {
  id: number
  created_at: string
  /** Who asked; nobody for a job. */
  user: number | null
  feature: string
  success: boolean
  model: string
  input_tokens: number | null
  output_tokens: number | null
  n_images: number
  error: string
  cost_usd: number
  /** What the person typed, where that was a question to the AI chat. */
  question: string | null
}
declare module './facts' {
  interface Facts {
    aiUse: AiUseFacts
  }
}

interface AiRequest {
  /** The key that the operator's figures group it by. */
  feature: string
  /** What it is asked; "refused" in it makes it fail. */
  prompt: string
  /** How many pictures it makes. */
  images?: number
  isQuestion?: boolean
}

const USD = { inputToken: 3e-6, outputToken: 15e-6, image: 0.04 }
/** The instructions that go along with every prompt. */
const INSTRUCTION_TOKENS = 600
const FAILURE = 'AI зараз не відповідає. Спробуйте ще раз трохи згодом'

const tokensOf = (text: string) => Math.ceil(text.length / 3)

/** Everything that plays an AI goes through here: `play` makes the answer from the account's own data. */
export function askAi<Answer>(store: Store, request: AiRequest, at: string, play: () => Answer): Answer {
  if (!playsIn('refused', request.prompt)) return answered(store, request, at, play())
  const failure = failedUse(store, request, at)
  throw new Refusal(503, FAILURE, { trace: (open) => logUse(storeOf(open, accountOf(store)), failure) })
}

/** The same for work that goes on without the AI: null where it fails. */
export function tryAi<Answer>(store: Store, request: AiRequest, at: string, play: () => Answer): Answer | null {
  if (!playsIn('refused', request.prompt)) return answered(store, request, at, play())
  logUse(store, failedUse(store, request, at))
  return null
}

type Use = Omit<AiUseFacts, 'id'>
const logUse = (store: Store, use: Use) => store.aiUse.put({ ...use, id: store.aiUse.nextId() })

const askedUse = (store: Store, { feature, prompt, images, isQuestion }: AiRequest, at: string) => ({
  created_at: at,
  user: actorOf(store)?.id ?? null,
  feature,
  model: images ? 'local-image' : 'local-text',
  question: isQuestion ? prompt.slice(0, 500) : null,
})

const failedUse = (store: Store, request: AiRequest, at: string): Use => ({
  ...askedUse(store, request, at),
  success: false,
  input_tokens: null,
  output_tokens: null,
  n_images: 0,
  error: FAILURE,
  cost_usd: 0,
})

function answered<Answer>(store: Store, request: AiRequest, at: string, answer: Answer): Answer {
  const n_images = request.images ?? 0
  const input_tokens = INSTRUCTION_TOKENS + tokensOf(request.prompt)
  const output_tokens = n_images ? 0 : tokensOf(JSON.stringify(answer) ?? '')
  const cost = input_tokens * USD.inputToken + output_tokens * USD.outputToken + n_images * USD.image
  logUse(store, {
    ...askedUse(store, request, at),
    success: true,
    input_tokens,
    output_tokens,
    n_images,
    error: '',
    cost_usd: Number(cost.toFixed(6)),
  })
  return answer
}
