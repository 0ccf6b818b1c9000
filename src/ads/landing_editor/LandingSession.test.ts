/*
 * These tests run a LandingSession against a stubbed fetch that keeps one draft in memory, and
 * check what is left when two people edit the same landing. Each scenario opens a session, edits
 * its config, and lets `events` change the stored draft or fail a request at a chosen moment of
 * the save. Requests are numbered from the end of `openEditor`, so an event's number decides which
 * step it falls into. No test watches the session, so no timed save interferes: a draft goes out
 * only when a test or the session itself calls for it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { LandingConfig } from '../landingConfig'
import { LandingSession } from './LandingSession'

/**
 * Vitest lifts vi.mock above the imports, so the mock that its factory uses has to be lifted as
 * well.
 */
const askWhichStays = vi.hoisted(() => vi.fn())
vi.mock('@/ui_kit/ConflictDialog', () => ({ askWhichStays }))

/** A landing in short: "hero=Чай faq=?" has two blocks with their texts. */
const landing = (blocks: string, photos = ['a', 'b']): LandingConfig => ({
  template: 'clean',
  photos,
  sections: blocks.split(' ').map((block) => {
    // The optional third part names a photo by its address and is stored as an index: "own=!=b"
    // over ['a', 'b'] gives image 1.
    const [id = '', text = '', image] = block.split('=')
    const content = { text, ...(image && { image: photos.indexOf(image) }) }
    return { id, type: 'text', variant: 'a', enabled: true, tone: null, content }
  }),
})
/**
 * Turns the index back into the address through the landing's own photos, so a picture reads the
 * same after the photos have moved, provided its index moved with them.
 */
const inShort = ({ sections = [], photos = [] }: LandingConfig) =>
  sections
    .map(({ id, content = {} }) => [id, content.text, photos[Number(content.image)]].filter(Boolean).join('='))
    .join(' ')

let stored: LandingConfig
/** What happens at a request: the first save reads (0), writes (1) and reads again (2). */
let events: Record<number, () => unknown>
/**
 * The methods asked for so far; the length gives each request its number, so an event fires once
 * at most until the list is emptied.
 */
let requests: string[]

beforeEach(() => {
  stored = landing('hero=Чай price=100 faq=?')
  events = {}
  requests = []
  askWhichStays.mockReset()
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', { getItem: () => null })
  // A PUT is stored before its event runs, so an event that throws there stands for a save that
  // arrived but whose answer did not. The answer is built after the event, so a change made by the
  // event of a read is already in what that read returns.
  vi.stubGlobal('fetch', async (_address: string, { method = 'GET', body }: RequestInit = {}) => {
    const event = events[requests.push(method) - 1]
    if (method === 'PUT') stored = JSON.parse(String(body)).config
    await event?.()
    return Response.json({ draft_config: stored, config: stored, draft_saved: true, settings: {}, product: {} })
  })
})
/**
 * Gives back a function, to serve as an event; `save(...)()` stores at once. It goes round fetch
 * and so takes no request number.
 */
const save = (blocks: string) => () => {
  stored = landing(blocks)
}
const lose = () => {
  throw new TypeError('the answer got lost')
}

async function openEditor() {
  const session = new LandingSession(1)
  session.open()
  await vi.waitFor(() => expect(session.getState().config).toBeDefined())
  // Opening has made a request of its own; emptying the list makes the first read of the next save
  // number 0.
  requests = []
  return { session, type: (blocks: string) => session.update(() => landing(blocks)) }
}

test.each([
  ['in another block', 'hero=Кава price=100 faq=?', { 0: save('hero=Чай price=90 faq=?') }, 'hero=Кава price=90 faq=?'],
  [
    'a new block',
    'faq=? hero=Чай price=100',
    { 0: save('hero=Чай new=! price=100 faq=?') },
    'faq=? hero=Чай new=! price=100',
  ],
  [
    'just before this save',
    'hero=Кава price=100 faq=?',
    { 2: save('hero=Чай price=90 faq=?') },
    'hero=Кава price=90 faq=?',
  ],
  [
    'right after this save',
    'hero=Кава price=100 faq=?',
    { 2: save('hero=Кава price=100 new=! faq=?') },
    'hero=Кава price=100 new=! faq=?',
  ],
  [
    'after this save, unread',
    'hero=Кава price=100 faq=?',
    { 2: lose, 3: save('hero=Кава price=90 faq=?') },
    'hero=Кава price=90 faq=?',
  ],
  [
    'before a lost answer',
    'hero=Кава price=100 faq=?',
    { 0: save('hero=Чай price=90 faq=?'), 1: lose },
    'hero=Кава price=90 faq=?',
  ],
  [
    'after a lost answer',
    'hero=Кава price=100 faq=?',
    {
      // By now the own text is stored; the colleague's save replaces it with one that keeps that
      // text, and only then is the answer lost.
      1: () => {
        save('hero=Кава price=90 faq=?')()
        lose()
      },
    },
    'hero=Кава price=90 faq=?',
  ],
])('what a colleague saves stays beside the own text: %s', async (_when, typed, meanwhile, both) => {
  const { session, type } = await openEditor()
  events = meanwhile
  type(typed)
  // The result is not checked here, because the rows with a lost PUT answer make this save fail.
  await session.saveDraft()
  // The next save must not undo it either.
  session.update((config) => ({ ...config, brand: 'Дім' }))
  expect(await session.saveDraft()).toBe(true)
  expect([inShort(stored), stored.brand]).toEqual([both, 'Дім'])
  expect(session.getState().config).toEqual(stored)
  expect(askWhichStays).not.toHaveBeenCalled()
})

test.each([
  ['hero=Чай price=90 faq=?', 'hero=Чай faq=?', 'hero=Чай price=90 faq=?', 'hero=Чай faq=?'],
  ['hero=Чай faq=?', 'hero=Чай price=90 faq=?', 'hero=Чай faq=?', 'hero=Чай price=90 faq=?'],
])(
  '%j against %j: the chosen block stays, and what is saved during the question',
  async (typed, theirs, mine, other) => {
    for (const [isMine, chosen] of [
      [true, mine],
      [false, other],
    ] as const) {
      // `beforeEach` runs once for both answers, so the second round has to restore the draft
      // itself.
      save('hero=Чай price=100 faq=?')()
      const { session, type } = await openEditor()
      events = { 0: save(theirs) }
      // The colleague saves again while the question is open, so `new=!` survives only if the
      // session reads the draft once more after the merge. One answer is prepared; a second
      // question would get none.
      askWhichStays.mockImplementationOnce(async () => {
        save(`${theirs} new=!`)()
        return [isMine]
      })
      type(typed)
      expect(await session.saveDraft()).toBe(true)
      expect(inShort(stored)).toBe(`${chosen} new=!`)
    }
  },
)

test('a text that a save begun earlier has undone is not given up without a question', async () => {
  const { session, type } = await openEditor()
  type('hero=Кава price=100 faq=?')
  await session.saveDraft()
  // The session still knows "Кава" as the stored text and has not changed it since, so comparing
  // with the last read alone would make "Чай" look like a plain edit by the colleague. The record
  // of values the session has written is what leads to the question. The price, never changed
  // here, is taken over unasked.
  save('hero=Чай price=90 faq=?')()
  askWhichStays.mockResolvedValueOnce([true])
  session.update((config) => ({ ...config, brand: 'Дім' }))
  expect(await session.saveDraft()).toBe(true)
  expect(askWhichStays).toHaveBeenCalledWith([{ label: 'Блок «text»', mine: 'Кава', theirs: 'Чай' }])
  expect(inShort(stored)).toBe('hero=Кава price=90 faq=?')
})

test.each([
  ['the order of blocks', landing('faq=? hero=Чай price=100'), landing('hero=Чай price=100 faq=?')],
  ['a new block', landing('hero=Чай own=!=b'), landing('hero=Чай')],
  ["a block's picture", landing('hero=Чай=a'), landing('hero=Чай=b')],
  ['the photos', landing('hero=Чай', ['a', 'b', 'c']), landing('hero=Чай', ['b', 'a'])],
  ['a figure', { ...landing('hero=Чай'), theme: { radius: 8 } }, { ...landing('hero=Чай'), theme: { radius: 20 } }],
])('what is changed once more while it is saved stays as it was left: %s', async (_what, first, second) => {
  // The second edit comes during the write, during a write whose answer is lost, or during the
  // read after it. In the first row it restores the opening order: compared with the draft first
  // read it would look like no change, so it has to be compared with the draft that was sent.
  for (const [request, isLost] of [
    [1, false],
    [1, true],
    [2, false],
  ] as const) {
    save('hero=Чай price=100 faq=?')()
    const { session } = await openEditor()
    events = {
      [request]: () => {
        session.update(() => second)
        if (isLost) lose()
      },
    }
    session.update(() => first)
    // Without a loss one call is enough, since `saveDraft` goes on until the later edit is stored
    // too. After a loss it gives up with false and the next call finishes the work.
    expect(await session.saveDraft()).toBe(!isLost)
    expect(await session.saveDraft()).toBe(true)
    expect([stored, session.getState().config]).toMatchObject([second, second])
    expect(askWhichStays).not.toHaveBeenCalled()
  }
})

test('a new block keeps its picture when a colleague moves the photos', async () => {
  const { session, type } = await openEditor()
  events = {
    0: () => {
      // "b" moves from index 1 to 0. Were the new block's image left at 1, it would show "new".
      stored = landing('hero=Чай price=100 faq=?', ['b', 'new', 'a'])
    },
  }
  type('hero=Чай price=100 faq=? own=!=b')
  expect(await session.saveDraft()).toBe(true)
  expect([inShort(stored), stored.photos]).toEqual(['hero=Чай price=100 faq=? own=!=b', ['b', 'new', 'a']])
})

test('new texts leave a colleague’s photos in place, also when they come after the editor was left', async () => {
  const { session } = await openEditor()
  stored = landing('hero=Чай price=100 faq=?', ['a', 'new', 'b'])
  events = {
    // What a colleague has saved is taken in, and then looked at once more.
    2: () => {
      stored = landing('hero=Кава', ['b', 'a'])
    },
  }
  // Nothing is unsaved, so the reads that take in the colleague's photos are requests 0 and 1, and
  // 2 is the generation, which answers with other photos. The session puts the earlier photos back
  // and, having no watcher, saves them before it returns.
  expect(await session.generateLanding()).toBe(true)
  expect([stored.photos, session.getState().config?.photos]).toEqual([
    ['a', 'new', 'b'],
    ['a', 'new', 'b'],
  ])
})
