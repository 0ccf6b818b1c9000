import Database from 'libsql'
import { DAY } from './days'

export interface Doc {
  id: number | string
}

type Scalar = string | number | boolean | null | undefined
type ScalarField<T> = { [Field in keyof T]-?: T[Field] extends Scalar ? Field : never }[keyof T] & keyof T & string

/**
 * One collection of one account, as a single request sees it: its own writes included, nobody else's.
 * Records are frozen all the way down: `put({ ...old, status })`, never `old.status = …`.
 */
export interface Collection<T extends Doc> {
  get(id: T['id']): Readonly<T> | undefined
  /** In no promised order. */
  all(): readonly Readonly<T>[]
  /** Those whose field has this very value, in no promised order; as quick among thousands as among ten. */
  where<Field extends ScalarField<T>>(field: Field, value: T[Field]): readonly Readonly<T>[]
  /** One of those, for a field whose values are unique. */
  find<Field extends ScalarField<T>>(field: Field, value: T[Field]): Readonly<T> | undefined
  /** One whose id differs from this text only by case or by blanks around it. */
  alike(id: string): Readonly<T> | undefined
  put(doc: T): Readonly<T>
  remove(id: T['id']): void
  /** When this record was last written, as an ISO time; "" when there is none. */
  writtenAt(id: T['id']): string
  /** A number that no record of this collection has or ever had. */
  nextId(): number
}

/** Opens one collection of one account within a change. */
export interface Open {
  <T extends Doc>(account: number, kind: string): Collection<T>
  /** Removes all records of an account. */
  empty: (account: number) => void
}

const LAST_IDS = '#last'

/** No field of a record: its id as people may write it, in any case and with blanks around it. */
const ALIKE = '#alike'
const likeId = (id: unknown) => String(id).trim().toLowerCase()
const valueIn = (doc: Doc, field: string): unknown => (field === ALIKE ? likeId(doc.id) : Reflect.get(doc, field))

/** Records by the value of a field. A field's look-up is made when it is first asked for, and kept up from then on. */
class LookUps {
  readonly #docs: ReadonlyMap<Doc['id'], Doc | null>
  readonly #byField = new Map<string, ByValue>()

  constructor(docs: ReadonlyMap<Doc['id'], Doc | null>) {
    this.#docs = docs
  }
  where(field: string, value: unknown): readonly Doc[] {
    let byValue = this.#byField.get(field)
    if (!byValue) {
      byValue = new Map()
      this.#byField.set(field, byValue)
      for (const doc of this.#docs.values()) if (doc) enter(byValue, field, doc)
    }
    const found = byValue.get(value)
    if (!found) return NONE
    found.list ??= Object.freeze([...found.docs.values()])
    return found.list
  }
  /** To be called before the records themselves change. */
  replace(id: Doc['id'], doc: Doc | null) {
    const old = this.#docs.get(id)
    for (const [field, byValue] of this.#byField) {
      // A record whose value stays keeps its place: a list must not be reordered by a change of something else.
      const value = old && valueIn(old, field)
      const place = old && byValue.get(value)
      if (place) place.list = undefined
      if (!(doc && value === valueIn(doc, field))) place?.docs.delete(id)
      if (doc) enter(byValue, field, doc)
    }
  }
}
const NONE: readonly Doc[] = Object.freeze([])
/** `list`: made when it is asked for, until one of them changes. */
type ByValue = Map<unknown, { docs: Map<Doc['id'], Doc>; list?: readonly Doc[] }>
function enter(byValue: ByValue, field: string, doc: Doc) {
  const value = valueIn(doc, field)
  const place = byValue.get(value)
  if (!place) return void byValue.set(value, { docs: new Map([[doc.id, doc]]) })
  place.docs.set(doc.id, doc)
  place.list = undefined
}

/** One collection in memory. */
class Shelf {
  readonly docs = new Map<Doc['id'], Doc>()
  /** In ms, by the service's clock. */
  readonly written = new Map<Doc['id'], number>()
  readonly lookUps = new LookUps(this.docs)
  lastId = 0
  #all: readonly Doc[] | undefined

  all() {
    this.#all ??= Object.freeze([...this.docs.values()])
    return this.#all
  }
  set(id: Doc['id'], doc: Doc | null, written: number) {
    this.#all = undefined
    this.lookUps.replace(id, doc)
    if (!doc) {
      this.written.delete(id)
      return void this.docs.delete(id)
    }
    this.docs.set(id, doc)
    this.written.set(id, written)
    if (typeof id === 'number' && id > this.lastId) this.lastId = id
  }
  forgetRemovedIds() {
    this.lastId = 0
    for (const id of this.docs.keys()) if (typeof id === 'number' && id > this.lastId) this.lastId = id
  }
}

/** What one request has written to one collection so far. */
class Draft {
  readonly written = new Map<Doc['id'], Doc | null>()
  readonly #lookUps = new LookUps(this.written)
  readonly shelf: Shelf
  readonly isOpen: () => boolean
  #all: readonly Doc[] | undefined
  #lastId = 0

  constructor(shelf: Shelf, isOpen: () => boolean) {
    this.shelf = shelf
    this.isOpen = isOpen
  }
  get lastId() {
    return Math.max(this.#lastId, this.shelf.lastId)
  }
  get(id: Doc['id']) {
    const own = this.written.get(id)
    return own === undefined ? this.shelf.docs.get(id) : (own ?? undefined)
  }
  all() {
    if (this.written.size === 0) return this.shelf.all()
    this.#all ??= [...new Map([...this.shelf.docs, ...this.written]).values()].filter((doc) => doc !== null)
    return this.#all
  }
  where(field: string, value: unknown) {
    const saved = this.shelf.lookUps.where(field, value)
    if (this.written.size === 0) return saved
    return [...saved.filter(({ id }) => !this.written.has(id)), ...this.#lookUps.where(field, value)]
  }
  set(id: Doc['id'], doc: Doc | null) {
    if (!this.isOpen()) throw new Error('This request is over: its store takes no more writes')
    this.#all = undefined
    this.#lookUps.replace(id, doc)
    this.written.set(id, doc)
    if (typeof id === 'number' && id > this.#lastId) this.#lastId = id
  }
}

interface StoreOptions {
  /** The service's clock, in ms. */
  now: () => number
  /** Accounts whose dates stay as young as they were made. So do those of any record that is marked `is_sample`. */
  isDemo?: (account: number) => boolean
  /** Remembers what every change replaced, so that `rewind` can take it back. */
  canRewind?: boolean
  /** By kind of record, those of earlier versions in the form of today, which they then have for good. */
  renewed?: Readonly<Record<string, Renew>>
}
/** Gets all records of an account that are of this kind as they were stored; `read` gives those of another kind. */
export type Renew = (stored: readonly Doc[], read: (kind: string) => readonly Doc[]) => readonly Doc[]

/** Thrown by a write of a record, or of a file beside them. */
export const isDiskFull = (problem: unknown) =>
  ['SQLITE_FULL', 'ENOSPC'].includes((problem as { code?: string }).code ?? '')

/** All records of all accounts: JSON documents in one SQLite file, parsed once and kept in memory. */
export class Records {
  readonly #db: Database.Database
  readonly #shelves = new Map<string, Shelf>()
  readonly #options: StoreOptions
  /** Demo dates are as young as at this moment, whenever their records are read. */
  readonly #openedAt: number
  #replaced: { account: number; kind: string; id: Doc['id']; doc: Doc | null }[] = []

  constructor(file: string, options: StoreOptions) {
    this.#options = options
    this.#openedAt = options.now()
    this.#db = new Database(file)
    // Held until the process ends, however it ends: a second service on the same folder is refused.
    this.#db.pragma('locking_mode = EXCLUSIVE')
    this.#db.pragma('journal_mode = WAL')
    this.#db.pragma('synchronous = NORMAL')
    this.#db.exec(
      'CREATE TABLE IF NOT EXISTS doc (account INTEGER, kind TEXT, id, written INTEGER NOT NULL, body TEXT NOT NULL, PRIMARY KEY (account, kind, id)) WITHOUT ROWID',
    )
  }

  /** Read from the file when it is first asked for: the service starts without waiting for a year of orders. */
  #shelfOf(account: number, kind: string): Shelf {
    const key = `${account} ${kind}`
    const known = this.#shelves.get(key)
    if (known) return known
    const shelf = new Shelf()
    const rows = this.#db
      .prepare('SELECT written, body FROM doc WHERE account = ? AND kind = ?')
      .all(account, kind) as {
      written: number
      body: string
    }[]
    const changed: { doc: Doc; written: number }[] = []
    const isDemo = this.#options.isDemo?.(account)
    const stored = rows.map(({ body }) => JSON.parse(body) as Doc)
    const docs = this.#options.renewed?.[kind]?.(stored, (other) => this.#shelfOf(account, other).all()) ?? stored
    for (const [place, { written }] of rows.entries()) {
      const { id, ...rest } = docs[place] as Doc
      const days = isDemo || 'is_sample' in rest ? Math.max(0, Math.floor((this.#openedAt - written) / DAY)) : 0
      const doc = freeze({ id, ...(days > 0 ? moveDates(rest, days) : rest) })
      shelf.set(id, doc, written + days * DAY)
      if (days > 0 || docs[place] !== stored[place]) changed.push({ doc, written: written + days * DAY })
    }
    this.#shelves.set(key, shelf)
    if (changed.length > 0) {
      const put = this.#db.prepare('INSERT OR REPLACE INTO doc VALUES (?, ?, ?, ?, ?)')
      this.#together(() => {
        for (const { doc, written } of changed) put.run(account, kind, doc.id, written, JSON.stringify(doc))
      })
    }
    return shelf
  }

  /** All that it writes to the file, or nothing. */
  #together(write: () => void) {
    this.#db.exec('BEGIN')
    try {
      write()
      this.#db.exec('COMMIT')
    } catch (problem) {
      // A full disk has taken it back already: to do so again would fail, and hide why.
      if (this.#db.inTransaction) this.#db.exec('ROLLBACK')
      throw problem
    }
  }

  /** Runs one piece of work; all its writes, to whichever accounts, take effect together or not at all. */
  change<R>(work: (open: Open) => R): R {
    const drafts = new Map<string, { account: number; kind: string; draft: Draft }>()
    let isOpen = true
    const draftOf = (account: number, kind: string) => {
      const key = `${account} ${kind}`
      const known = drafts.get(key)
      if (known) return known.draft
      const draft = new Draft(this.#shelfOf(account, kind), () => isOpen)
      drafts.set(key, { account, kind, draft })
      return draft
    }
    const open = <T extends Doc>(account: number, kind: string): Collection<T> => {
      const draft = draftOf(account, kind)
      return {
        get: (id) => draft.get(id) as T | undefined,
        all: () => draft.all() as readonly T[],
        where: (field, value) => draft.where(field, value) as T[],
        find: (field, value) => draft.where(field, value)[0] as T | undefined,
        alike: (id) => draft.where(ALIKE, likeId(id))[0] as T | undefined,
        put: (doc) => {
          draft.set(doc.id, freeze(doc))
          return doc
        },
        remove: (id) => draft.get(id) && draft.set(id, null),
        writtenAt: (id) => {
          if (!draft.get(id)) return ''
          return new Date(
            draft.written.has(id) ? this.#options.now() : (draft.shelf.written.get(id) ?? 0),
          ).toISOString()
        },
        nextId: () => {
          const serials = draftOf(account, LAST_IDS)
          const { last = 0 } = (serials.get(kind) as { last?: number } | undefined) ?? {}
          const id = Math.max(last, draft.lastId) + 1
          serials.set(kind, freeze({ id: kind, last: id }))
          return id
        },
      }
    }
    open.empty = (account: number): void => this.empty(account, open)
    try {
      const result = work(open)
      this.#save([...drafts.values()].filter(({ draft }) => draft.written.size > 0))
      return result
    } finally {
      isOpen = false
    }
  }

  #save(drafts: { account: number; kind: string; draft: Draft }[]) {
    if (drafts.length === 0) return
    const put = this.#db.prepare('INSERT OR REPLACE INTO doc VALUES (?, ?, ?, ?, ?)')
    const drop = this.#db.prepare('DELETE FROM doc WHERE account = ? AND kind = ? AND id = ?')
    const now = this.#options.now()
    this.#together(() => {
      for (const { account, kind, draft } of drafts)
        for (const [id, doc] of draft.written)
          doc ? put.run(account, kind, id, now, JSON.stringify(doc)) : drop.run(account, kind, id)
    })
    for (const { account, kind, draft } of drafts)
      for (const [id, doc] of draft.written) {
        if (this.#options.canRewind) this.#replaced.push({ account, kind, id, doc: draft.shelf.docs.get(id) ?? null })
        draft.shelf.set(id, doc, now)
      }
  }

  /** Removes all records of an account, as a part of the change that `open` belongs to. */
  empty(account: number, open: Open) {
    const kinds = this.#db.prepare('SELECT DISTINCT kind FROM doc WHERE account = ?').all(account) as { kind: string }[]
    for (const { kind } of kinds)
      for (const id of this.#shelfOf(account, kind).docs.keys()) open(account, kind).remove(id)
  }

  /** From here on `rewind` leads back to this moment. */
  mark() {
    this.#replaced = []
  }
  /** What has been written since `mark`; `before` and `after` are missing where there was or is no record. */
  changes() {
    return this.#replaced.map(({ account, kind, id, doc }) => ({
      kind,
      before: doc ?? undefined,
      after: this.#shelfOf(account, kind).docs.get(id),
    }))
  }
  /** Takes back every change since `mark`. */
  rewind() {
    const replaced = this.#replaced.reverse()
    this.change((open) => {
      for (const { account, kind, id, doc } of replaced)
        doc ? open(account, kind).put(doc) : open(account, kind).remove(id)
    })
    this.#replaced = []
    // Else the numbers that a test gets would hang on the tests before it.
    for (const shelf of this.#shelves.values()) shelf.forgetRemovedIds()
  }
  close() {
    // The library keeps the file open until its memory is cleaned up: give the lock back by hand.
    this.#db.pragma('journal_mode = DELETE')
    this.#db.pragma('locking_mode = NORMAL')
    this.#db.prepare('SELECT count(*) FROM doc').get()
    this.#db.close()
  }
}

function freeze<T>(value: T): T {
  if (typeof value === 'object' && value !== null && !Object.isFrozen(value)) {
    Object.freeze(value)
    for (const part of Object.values(value)) freeze(part)
  }
  return value
}

const DATE = /^\d{4}-\d\d-\d\d(?=$|[T ]\d\d:\d\d)/

/** The same record `days` later: every text that is a date or a time moves on. */
export function moveDates<T>(value: T, days: number): T {
  if (typeof value === 'string') {
    const [day] = DATE.exec(value) ?? []
    if (!day) return value
    const moved = new Date(Date.parse(day) + days * DAY)
    return (Number.isNaN(moved.getTime()) ? value : moved.toISOString().slice(0, 10) + value.slice(10)) as T
  }
  if (Array.isArray(value)) return value.map((part) => moveDates(part, days)) as T
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([key, part]) => [key, moveDates(part, days)])) as T
}
