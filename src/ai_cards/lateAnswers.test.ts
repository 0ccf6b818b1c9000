/*
 * Checks what becomes of a card when answers, typing, other tabs and colleagues get in each
 * other's way. A stubbed fetch records each request in `sent` and leaves it open until the test
 * answers it, so a test decides what happens in between. Most of the cases build a Builder, start
 * an action, change the state meanwhile, then answer and look at the state or at the next request.
 * The tests of price edits near the end use a fetch of their own that answers at once.
 */
import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { beforeEach, expect, test, vi } from 'vitest'
import { readKept, writeKept } from '@/core/kept'
import { hasUnsaved } from '@/core/unsaved'
import { Builder } from './builder/Builder'
import { draftToBuilderState, photosToSave, tablesKey } from './builder/builderState'
import { mayLeaveCard, restoreBuilderState, saveToDrafts } from './builder/saveToDrafts'
import { CARD_TASKS } from './cardTasks'
import { type DraftEditing, useDraftEdits } from './drafts/useDraftEdits'
import { requestCardImage } from './images/imageActions'
import { isNeverSent, type ListingDraftRecord } from './listingDraft'
import { generateListingText, loadProductByLink, mayEnterByHand } from './text/textActions'

/**
 * Requests in the order they were made; the index tells which step of an action a test is
 * answering. One that is never answered stays pending.
 */
let sent: { body: unknown; answer: (body: object, status?: number) => void }[]
/**
 * A timer fires after the promise callbacks that are already queued, so chained steps have run by
 * then, as long as they wait for nothing slower.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))

// Everything is set up anew for each test, so neither requests nor kept texts pass from one to the
// next.
beforeEach(() => {
  sent = []
  // Both storages share this one map. A second Builder made within a test finds what the first one
  // kept, which is how a reload or another tab is played.
  const kept = new Map<string, string>()
  const storage = {
    // A real storage gives null, not undefined, for a key it does not hold.
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => kept.set(key, text),
  }
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('localStorage', storage)
  vi.stubGlobal('sessionStorage', storage)
  vi.stubGlobal('fetch', (_address: string, { body }: RequestInit) => {
    return new Promise((resolve) =>
      sent.push({
        body: body && JSON.parse(String(body)),
        answer: (answer, status = 200) => resolve(Response.json(answer, { status })),
      }),
    )
  })
})

// Two builders over one storage act as two tabs. The typed text counts as safe while its kept copy
// is there, and as unsaved once the other tab's card has overwritten that copy. Beginning an empty
// card ends the matter, as the text is then no longer held.
test('a reload asks about a typed text whose place in the browser another tab’s card has taken', () => {
  const user = { id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0]
  const [card, other] = [new Builder(user), new Builder(user)]
  card.editText({ generated: { title_variants: ['Термос'], description: 'Опис', specs: {}, keywords: [] } })
  expect(hasUnsaved()).toBe(false)
  other.beginCard({ url: 'https://shop.example/2' })
  expect(hasUnsaved()).toBe(true)
  card.beginCard({})
  expect(hasUnsaved()).toBe(false)
})

/**
 * The tests below rely on source_site being 'manual', which is what tells a product entered by
 * hand from one read from a page. Price and currency are left out here and added where a Builder
 * needs them.
 */
const BY_HAND = { source_url: '', source_site: 'manual', title: 'Термос', description: '', images: [] }
// The first two rows have a product entered by hand, which must survive both a good answer and a
// failed one. In the third only photos were added, so the page's title is taken while the photos
// stay.
test.each([
  [200, BY_HAND, 'Термос'],
  [502, BY_HAND, 'Термос'],
  [200, null, 'Зі сторінки'],
])(
  'a late answer of a link (%i) leaves alone the photos and the text (%o) that were entered meanwhile',
  async (status, scraped, title) => {
    const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
    // The link sits within a sentence; just the address may be sent.
    builder.set({ url: 'Дивись, що знайшов: https://shop.example/1' })
    // This resolves while the request is still open, which leaves room to enter something before
    // the answer.
    await loadProductByLink(builder)
    expect(sent[0]?.body).toEqual({ url: 'https://shop.example/1' })
    const images = [{ source: '/api/media/own.png', kind: 'generated' as const }]
    builder.set({ scraped: scraped && { ...scraped, price: null, currency: null, specs: {} }, images })
    sent[0]?.answer({ title: 'Зі сторінки' }, status)
    await settled()
    // The error stays empty for the 502 as well: a failure that no longer matters to the card is
    // not shown.
    expect(builder.state).toMatchObject({ scraped: { title }, images, error: '' })
  },
)

// The first request goes out for the page's product, which is then replaced by hand. Its answer
// must be dropped and a second request made for the new product. Only the second answer becomes
// the card's text, and a save as a new draft follows, seen as the third request with a null id.
test('a text that is being written is about what was entered by hand meanwhile', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  const byHand = { ...BY_HAND, price: null, currency: null }
  builder.beginCard({ scraped: { ...byHand, title: 'Зі сторінки' } })
  generateListingText(builder)
  // Lets the first request leave before the product changes; otherwise it would already be about
  // the new one.
  await settled()
  builder.set({ scraped: byHand })
  sent[0]?.answer({ title_variants: ['Зі сторінки'] })
  await vi.waitFor(() => expect(sent[1]?.body).toMatchObject({ scraped: { title: 'Термос' } }))
  expect(builder.state.generated).toBeNull()
  sent[1]?.answer({ title_variants: ['Термос'] })
  await vi.waitFor(() => expect(sent[2]?.body).toMatchObject({ id: null, title: 'Термос' }))
})

// Confirm agrees to the new-product question alone and refuses any other. That yes is not enough
// while the text request is open, so the result is false.
test('the next product is not entered over one whose text is being written', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  builder.set({ scraped: { ...BY_HAND, price: null, currency: null } })
  generateListingText(builder)
  vi.stubGlobal('confirm', (question: string) => question.startsWith('Це новий товар?'))
  expect(await mayEnterByHand(builder)).toBe(false)
})

const WRITTEN = { title_variants: ['Термос'], description: 'Опис', specs: {}, keywords: [] }

// The answer to the question decides the draft: yes drops id 7, so the next save makes a new
// draft; no keeps 7, so that draft is written over. Entering by hand may go on in both cases.
test.each([
  [true, null],
  [false, 7],
])('a product entered by hand is written over the card before it only if it is no new one (%s)', async (isNew, id) => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  builder.beginCard({ draftId: 7, generated: WRITTEN, savedPhotos: [] })
  vi.stubGlobal('confirm', () => isNew)
  expect(await mayEnterByHand(builder)).toBe(true)
  expect(builder.state.draftId).toBe(id)
})

// The link field is compared with the link the earlier card began with. The same link is cleared,
// as it belongs to the old product, while one typed since is kept for the new product.
test.each([
  ['https://shop.example/1', ''],
  ['https://shop.example/2', 'https://shop.example/2'],
])('a new product entered by hand takes on no link of the card before it (%s)', async (url, left) => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  builder.beginCard({ draftId: 7, generated: WRITTEN, savedPhotos: [], url: 'https://shop.example/1' })
  vi.stubGlobal('confirm', () => true)
  builder.set({ url })
  await mayEnterByHand(builder)
  expect(builder.state).toMatchObject({ draftId: null, url: left })
})

// After the refusal nothing may be sent; after the consent exactly one request is. The edit
// through editText is what makes the question necessary.
test('a new text takes the place of what somebody has changed only if he says so', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  builder.beginCard({ scraped: { ...BY_HAND, price: null, currency: null }, generated: WRITTEN })
  builder.editText({ generated: { ...WRITTEN, description: 'Мій опис' } })
  vi.stubGlobal('confirm', () => false)
  generateListingText(builder)
  // Without this wait the check for no requests would pass even if one were about to leave.
  await settled()
  expect(sent).toEqual([])
  vi.stubGlobal('confirm', () => true)
  generateListingText(builder)
  await vi.waitFor(() => expect(sent).toHaveLength(1))
})

// Both kinds of answer have status 200 but lack what was asked for. The card must keep its former
// text and photos and show an error instead. The one photo also serves as the reference without
// which no picture would be requested.
test('an answer without a text or a picture takes the place of nothing, and says so', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  const images = [{ source: '/api/media/own.png', kind: 'original' as const }]
  builder.beginCard({ scraped: { ...BY_HAND, price: null, currency: null }, generated: WRITTEN, images })
  generateListingText(builder)
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  sent[0]?.answer({})
  await vi.waitFor(() => expect(builder.state.error).toBe('Не вдалося згенерувати опис'))
  void requestCardImage(builder, 'prom', CARD_TASKS[0])
  // A picture answer without a picture is followed by one more request, so two must be answered
  // before the error appears.
  for (const place of [1, 2]) {
    await vi.waitFor(() => expect(sent[place]).toBeDefined())
    sent[place]?.answer({ prompt: 'Термос' })
  }
  await vi.waitFor(() => expect(builder.state.error).toContain('сервер не повернув фото'))
  expect(builder.state).toMatchObject({ generated: WRITTEN, images })
})

// Confirm refuses here, so true means that no question stood in the way. A photo found on the web
// can be left behind freely, a generated one cannot, though both are marked as unsaved.
test('pictures that were made before the text give way to no other card unasked', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  const photo = { source: '/api/media/own.png', isUnsaved: true }
  vi.stubGlobal('confirm', () => false)
  builder.set({ images: [{ ...photo, kind: 'web' }] })
  expect(await mayLeaveCard(builder)).toBe(true)
  builder.set({ images: [{ ...photo, kind: 'generated' }] })
  expect(await mayLeaveCard(builder)).toBe(false)
})

// The two products differ only in source_site. One read from a page can be fetched again and is
// left without asking; one entered by hand is not.
test('what was entered by hand and has no text yet gives way to no other card unasked', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  vi.stubGlobal('confirm', () => false)
  const scraped = { ...BY_HAND, price: null, currency: null }
  builder.set({ scraped: { ...scraped, source_site: 'shop.example' } })
  expect(await mayLeaveCard(builder)).toBe(true)
  builder.set({ scraped })
  expect(await mayLeaveCard(builder)).toBe(false)
})

// The Builder belongs to user 1. A new token with the same user id still lets the card be saved,
// while user 2 in the storage must stop the save before any request, or the card would land among
// somebody else's drafts.
test.each([
  ['the same person', 1, 1],
  ['somebody else', 2, 0],
])('once %s has signed in anew in another tab, %i, a card is saved %i times', async (_who, id, saves) => {
  // Set before the Builder is made and replaced after the card has begun, so the card spans two
  // sign-ins.
  localStorage.setItem('kordyx_token', 'ended')
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  builder.beginCard({ generated: WRITTEN })
  localStorage.setItem('kordyx_token', 'new')
  localStorage.setItem('kordyx_user', JSON.stringify({ id }))
  void saveToDrafts(builder)
  await settled()
  expect(sent).toHaveLength(saves)
})

// Leaving a changed card first asks the server for the drafts. The empty list shows that draft 7
// is gone, so no save may follow that would create it again, and the refused question keeps the
// card open.
test('a draft that was deleted does not come back as another card takes the place of its own', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  builder.beginCard({ draftId: 7, generated: WRITTEN, savedPhotos: [] })
  builder.editText({ selectedTitle: 1 })
  vi.stubGlobal('confirm', () => false)
  const leaving = mayLeaveCard(builder)
  await settled()
  sent[0]?.answer({ items: [] })
  expect(await leaving).toBe(false)
  // The one request is the lookup; a second would be the unwanted save.
  expect(sent).toHaveLength(1)
})

// Table texts are kept under a key made from the draft id, null for a card that has none. They
// hold back leaving as long as there is no draft. Once the card is draft 7 they move to its key,
// so a new card finds nothing under null and draft 7 still has them.
test('what is typed for a card’s tables stays with it: no other card gets it, and none takes its place unasked', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  const tables = { 'template:grid': 'S; 84–88' }
  writeKept(tablesKey(null), tables)
  vi.stubGlobal('confirm', () => false)
  expect(await mayLeaveCard(builder)).toBe(false)
  builder.set({ draftId: 7 })
  expect(await mayLeaveCard(builder)).toBe(true)
  builder.beginCard({})
  expect([null, 7].map((draft) => readKept(tablesKey(draft)))).toEqual([undefined, tables])
})

// The made text is compared with the kept one. 'S; 84' differs from 'S; 84–88', so leaving still
// asks; when the two are equal it does not. The specs entry is undefined, meaning nothing typed,
// and therefore leaves no trace in madeTables.
test('a table that was made a picture is not asked about, but what was typed since is', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  vi.stubGlobal('confirm', () => false)
  writeKept(tablesKey(null), { 'template:grid': 'S; 84–88', 'template:specs': undefined })
  builder.endTable('template:grid', 'S; 84')
  expect(await mayLeaveCard(builder)).toBe(false)
  builder.endTable('template:grid', 'S; 84–88')
  expect(await mayLeaveCard(builder)).toBe(true)
  // What nobody has typed follows the card's own text.
  builder.endTable('template:specs', 'Вага; 2 кг')
  expect(builder.state.madeTables).toEqual({ 'template:grid': 'S; 84–88' })
})

// All rows start from the saved photos ['a'], and the changes of both sides since then are joined.
// In the second row the card added 'new' while the colleague swapped 'a' for 'b', which gives
// ['new', 'b']. In the third the colleague changed nothing, so the card's own list stands.
test.each([
  { own: ['a'], theirs: ['a', 'b'], sent: ['a', 'b'] },
  { own: ['new', 'a'], theirs: ['b'], sent: ['new', 'b'] },
  { own: ['new', 'a'], theirs: ['a'], sent: ['new', 'a'] },
])(
  'a text is saved with the photos $sent, where a colleague has left $theirs',
  async ({ own, theirs, sent: photos }) => {
    const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
    const generated = { title_variants: ['Термос'], description: 'Новий опис', specs: {}, keywords: [] }
    const images = own.map((source) => ({ source, kind: 'original' as const }))
    builder.beginCard({ draftId: 7, generated, images, savedPhotos: ['a'] })
    const saving = saveToDrafts(builder)
    await settled()
    // The first request reads the drafts and the second writes, so the merge rests on the photos
    // of this answer.
    sent[0]?.answer({ items: [{ id: 7, photos: theirs }] })
    await vi.waitFor(() => expect(sent[1]).toBeDefined())
    expect(sent[1]?.body).toMatchObject({ id: 7, description: 'Новий опис', photos })
    sent[1]?.answer({ id: 7 })
    await saving
    // The card itself must take over the merged list too, or the next save would start from an
    // outdated one.
    expect(photosToSave(builder.state)).toEqual(photos)
  },
)

const MANY = [...'abcdefghijk']
// What counts is whether the draft's photos still equal the saved ones. In the first row they do,
// so the card keeps just 'b' although the draft has two. In the second they do not, and the
// draft's 'c' wins. In the third the card holds eleven against ten saved, and the eleventh must
// not be lost.
test.each([
  { held: ['b'], saved: ['a', 'b'], now: ['a', 'b'], is: ['b'] },
  { held: ['b'], saved: ['a', 'b'], now: ['c'], is: ['c'] },
  { held: MANY, saved: MANY.slice(0, 10), now: MANY.slice(0, 10), is: MANY },
])('a card comes back with the photos that it was left with, unless its draft has others now: $now', async (photos) => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  const images = photos.held.map((source) => ({ source, kind: 'original' as const }))
  builder.beginCard({ draftId: 7, images, savedPhotos: photos.saved })
  const restored = restoreBuilderState(builder)
  await settled()
  sent[0]?.answer({ items: [{ id: 7, photos: photos.now }] })
  await restored
  expect(builder.state.images.map(({ source }) => source)).toEqual(photos.is)
})

// A draft record lists its photos as bare sources, so kind, task and style have to come from
// knownPhotos. The same must come out of the running Builder and of a new one, which has just the
// storage to read from.
test('a card that is opened again, also after a reload, still knows what its pictures show', () => {
  const user = { id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0]
  const builder = new Builder(user)
  const picture = { source: '/api/media/1.png', kind: 'generated' as const, task: 'main', style: 'Головне фото' }
  builder.beginCard({ images: [picture] })
  builder.beginCard({})
  const draft = { id: 7, title: 'Термос', photos: [picture.source] } as ListingDraftRecord
  for (const { knownPhotos } of [builder, new Builder(user)])
    expect(draftToBuilderState(draft, knownPhotos).images).toEqual([picture])
})

// The same call is made twice: the first question is refused, the second accepted, so two
// questions lead to one request. The draft has no scraped product, yet the request must carry its
// characteristics as the specs.
test('the text of a reopened draft is written anew only after a question, and out of its characteristics too', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  const specs = { Бренд: 'Hoverla', Колір: 'Чорний' }
  builder.beginCard(draftToBuilderState({ id: 7, title: 'Термос', photos: [], characteristics: specs } as never))
  const confirm = vi.fn().mockReturnValueOnce(false).mockReturnValue(true)
  vi.stubGlobal('confirm', confirm)
  generateListingText(builder)
  generateListingText(builder)
  await settled()
  expect(confirm).toHaveBeenCalledTimes(2)
  expect(sent.map(({ body }) => body)).toMatchObject([{ scraped: { specs } }])
})

// A photos-only save sends the list it started from as base_photos. The 409 brings the server's
// present list ['b']: 'a' goes because it was removed there, 'own' stays because it is unsaved,
// and ['b'] becomes the new base.
test('an own photo stays where another window has changed the others', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  const generated = { title_variants: ['Термос'], description: 'Опис', specs: {}, keywords: [] }
  const images = [{ source: 'own', isUnsaved: true }, { source: 'a' }].map((one) => ({
    ...one,
    kind: 'original' as const,
  }))
  builder.beginCard({ draftId: 7, generated, images, savedPhotos: ['a'] })
  const saving = saveToDrafts(builder, { auto: true, photosOnly: true })
  await vi.waitFor(() => expect(sent[0]?.body).toMatchObject({ photos: ['own', 'a'], base_photos: ['a'] }))
  sent[0]?.answer({ detail: { photos: ['b'] } }, 409)
  await saving
  expect([photosToSave(builder.state), builder.state.savedPhotos]).toEqual([['own', 'b'], ['b']])
})

// The save succeeds but covers photos alone, so the text must still count as unsaved and no
// message may claim otherwise.
test('a text that was changed is not called saved when only the photos are', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  builder.beginCard({ draftId: 7 })
  builder.editText({ generated: { title_variants: ['Термос'], description: 'Опис', specs: {}, keywords: [] } })
  const saving = saveToDrafts(builder, { auto: true, photosOnly: true })
  await vi.waitFor(() => expect(sent[0]).toBeDefined())
  sent[0]?.answer({ id: 7 })
  await saving
  expect(builder.state).toMatchObject({ isTextUnsaved: true, saveMessage: '' })
})

// The first save stays unanswered, and a second Builder picks the card up from the storage without
// a draft id. Before it writes it looks through the drafts, finds one with the same title and
// description, and saves to id 7 instead of creating another.
test('a card whose page is reloaded before its first save is answered does not become two drafts', async () => {
  const user = { id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0]
  const generated = { title_variants: ['Термос'], description: 'Опис', specs: {}, keywords: [] }
  const builder = new Builder(user)
  builder.beginCard({ generated })
  void saveToDrafts(builder)
  await vi.waitFor(() => expect(sent[0]?.body).toMatchObject({ id: null, title: 'Термос' }))

  void saveToDrafts(new Builder(user))
  await vi.waitFor(() => expect(sent[1]).toBeDefined())
  sent[1]?.answer({ items: [{ id: 7, status: 'draft', source_url: null, title: 'Термос', description: 'Опис' }] })
  await vi.waitFor(() => expect(sent[2]?.body).toMatchObject({ id: 7, title: 'Термос' }))
})

// The card's product carries its own source_url, which goes before whatever stands in the link
// field: link 1 is saved although link 2 is typed.
test('the next product’s link, typed before a card is saved, does not become its source', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  const generated = { title_variants: ['Термос'], description: 'Опис', specs: {}, keywords: [] }
  const scraped = { ...BY_HAND, source_url: 'https://shop.example/1', price: null, currency: null }
  builder.beginCard({ generated, scraped, url: 'https://shop.example/2' })
  void saveToDrafts(builder)
  await vi.waitFor(() => expect(sent[0]?.body).toMatchObject({ source_url: 'https://shop.example/1' }))
})

// With no product to name a source, an automatic save sends null rather than guess from the link
// field.
test('nor that of a new card without a source, when it saves itself', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  builder.beginCard({ generated: WRITTEN })
  builder.set({ url: 'https://shop.example/2' })
  void saveToDrafts(builder, { auto: true })
  await vi.waitFor(() => expect(sent[0]?.body).toMatchObject({ id: null, source_url: null }))
})

// For a draft without a source, only a save asked for by the user takes the link from the field;
// an automatic one leaves it null.
test.each([
  [true, null],
  [false, 'https://shop.example/2'],
])('nor does it when a card without a source saves itself (%s)', async (auto, source_url) => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  const generated = { title_variants: ['Термос'], description: 'Опис', specs: {}, keywords: [] }
  builder.beginCard({ draftId: 7, generated, url: 'https://shop.example/2' })
  void saveToDrafts(builder, { auto })
  await settled()
  sent[0]?.answer({ items: [{ id: 7 }] })
  await vi.waitFor(() => expect(sent[1]?.body).toMatchObject({ id: 7, source_url }))
})

// Three versions meet: savedText as the common start, the card, and the server's draft. Гарантія
// was in the start but is missing from the card, so it was deleted here and stays out. Бренд is
// new on the server, so it is added.
test('what is typed while a save takes in a colleague’s work stays, and a deleted characteristic stays away', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  const generated = { title_variants: ['Термос'], description: 'Опис', specs: { Вага: '1 кг' }, keywords: [] }
  const savedText = {
    title: 'Термос',
    description: 'Опис\n',
    specs: { Вага: '1 кг', Гарантія: '12 міс' },
    keywords: [],
  }
  builder.beginCard({ draftId: 7, generated, savedText, savedPhotos: [] })
  const saving = saveToDrafts(builder)
  await settled()
  // Typed between the lookup and its answer; the merge must use this text, not the one from when
  // the save began.
  builder.editText({ generated: { ...generated, description: 'Опис, довший' } })
  const theirs = { Вага: '1 кг', Гарантія: '12 міс', Бренд: 'Hoverla' }
  sent[0]?.answer({ items: [{ id: 7, title: 'Термос', description: 'Опис', characteristics: theirs }] })
  await vi.waitFor(() => expect(sent[1]).toBeDefined())
  const text = { description: 'Опис, довший', specs: { Вага: '1 кг', Бренд: 'Hoverla' } }
  expect(sent[1]?.body).toMatchObject({ description: text.description, characteristics: text.specs })
  sent[1]?.answer({ id: 7 })
  await saving
  expect(builder.state.generated).toStrictEqual({ ...generated, ...text })
})

// Only the colleague changed the title and only the card changed the description, so each change
// is kept. The chosen title is already the second variant, so selectedTitle moves to index 1 and
// both variants are still sent.
test('a title that a colleague has chosen is chosen here too, and none of the others is lost', async () => {
  const builder = new Builder({ id: 1, is_demo: false } as ConstructorParameters<typeof Builder>[0])
  const titles = ['Термос', 'Термос 1 л']
  const text = { description: 'Опис', specs: {}, keywords: [] }
  const generated = { ...text, title_variants: titles, description: 'Опис, довший' }
  builder.beginCard({ draftId: 7, generated, savedText: { ...text, title: 'Термос' }, savedPhotos: [] })
  void saveToDrafts(builder)
  await settled()
  sent[0]?.answer({ items: [{ ...text, id: 7, title: 'Термос 1 л' }] })
  await vi.waitFor(() =>
    expect(sent[1]?.body).toMatchObject({ titles, title: 'Термос 1 л', description: 'Опис, довший' }),
  )
  expect(builder.state.selectedTitle).toBe(1)
})

const draftAt = (price: number, id = 1) => ({ id, title: '', price }) as ListingDraftRecord
/**
 * Filled while Panel renders, since a hook can only be called inside a component; the tests then
 * use its methods directly.
 */
let editing: DraftEditing
const Panel = ({ drafts }: { drafts: ListingDraftRecord[] }) => {
  editing = useDraftEdits(drafts, () => {}).editing
  return null
}
/** A list on the screen, and the server with its own drafts; gives what is written to them. */
function openDrafts(shown: ListingDraftRecord[], items = shown) {
  // Requests with a body count as writes and are recorded; those without one get the list. This
  // fetch replaces the one from beforeEach, so `sent` stays empty here.
  const written: unknown[] = []
  vi.stubGlobal('fetch', async (_address: string, { body }: RequestInit = {}) => {
    if (body) written.push(JSON.parse(String(body)))
    return Response.json(body ? {} : { items })
  })
  // Renders just once and runs no effects, so `editing` is what that single render returned.
  renderToString(createElement(Panel, { drafts: shown }))
  return written
}

// The second save is queued behind the first. The '3' typed while it waits belongs to a later
// save, so 250 is written.
test('a save that waits for another sends what its field held when it was left', async () => {
  const [first, second] = [draftAt(5), draftAt(5, 2)]
  const written = openDrafts([first, second])
  editing.type(first, { price: '10' })
  void editing.saveDraftEdits(1)
  editing.type(second, { price: '250' })
  const saved = editing.saveDraftEdits(2)
  editing.type(second, { price: '3' })
  await saved
  expect(written).toEqual([{ price: 10 }, { price: 250 }])
})

// The list shows 5 while the server already has 4444. Typing 57 and then 5 again leaves no change
// against the shown price, so nothing is written and 4444 survives.
test('a price that is typed and taken back leaves the one that a colleague has set meanwhile', async () => {
  const draft = draftAt(5)
  const written = openDrafts([draft], [draftAt(4444)])
  editing.type(draft, { price: '57' })
  editing.type(draft, { price: '5' })
  expect(await editing.saveDraftEdits(1)).toBeNull()
  expect(written).toEqual([])
})

// Words that neither market's list knows, such as 'new' and 'none', count as never sent, and so
// does a missing status. One known state at either market is enough for false.
test.each([
  ['draft', undefined, true],
  ['new', 'none', true],
  ['queued', undefined, false],
  ['draft', 'creating', false],
])('a draft that is "%s" at Prom and "%s" at Rozetka was never sent: %s', (status, rozetka, is) =>
  expect(isNeverSent({ status, rozetka: { status: rozetka } } as ListingDraftRecord)).toBe(is),
)
