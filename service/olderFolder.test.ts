import { readFileSync } from 'node:fs'
import path from 'node:path'
import Database from 'libsql'
import { afterAll, expect, test, vi } from 'vitest'
import { ROUTES } from './modules'
import { addressesIn, nameOf } from './sweeps/routeAddresses'
import { ordersToSend, startTestService } from './testService'

// The demo data without all that an earlier version did not store yet: so a new field that should be optional, and is
// not, is found here and not in somebody's data folder.

/** The fields of each kind of record when its line was written. A new field needs no entry, a new kind gets a line. */
const LIST = path.resolve('service/storedFields.txt')
const known = new Map(
  readFileSync(LIST, 'utf8')
    .trimEnd()
    .split('\n')
    .map((line) => line.split(': ') as [kind: string, fields: string])
    .map(([kind, fields]) => [kind, new Set(fields.split(' '))]),
)

/** Calls `look` for every field, however deep; `lines[].price` is one, and so is `prices.*` with an article as its name. */
function eachField(
  value: unknown,
  look: (field: string, holder: Record<string, unknown>, name: string) => void,
  at = '',
) {
  if (Array.isArray(value)) for (const part of value) eachField(part, look, `${at}[]`)
  else if (typeof value === 'object' && value !== null)
    for (const [name, part] of Object.entries(value)) {
      const field = `${at && `${at}.`}${/^[a-z_]\w*$/i.test(name) ? name : '*'}`
      look(field, value as Record<string, unknown>, name)
      eachField(part, look, field)
    }
}

const newKinds = new Map<string, Set<string>>()

/** Takes away what the list doesn't know. */
function makeOlder(folder: string) {
  const db = new Database(path.join(folder, 'kordyx.db'))
  const put = db.prepare('UPDATE doc SET body = ? WHERE account = ? AND kind = ? AND id = ?')
  const rows = db.prepare('SELECT account, kind, id, body FROM doc').all() as Record<string, string>[]
  db.transaction(() => {
    for (const { account, kind = '', id, body = '' } of rows) {
      const doc = JSON.parse(body)
      const fields = known.get(kind)
      const own = newKinds.get(kind) ?? new Set()
      let isChanged = false
      eachField(doc, (field, holder, name) => {
        if (!fields) newKinds.set(kind, own.add(field))
        else if (!fields.has(field)) {
          delete holder[name]
          isChanged = true
        }
      })
      if (isChanged) put.run(JSON.stringify(doc), account, kind, id)
    }
  })()
  db.close()
}

const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
afterAll(() => errors.mockRestore())
const { records, askAs } = startTestService(makeOlder)

test('what an earlier version has stored can still be read', async () => {
  const addressOf = addressesIn(records)
  const failed: string[] = []
  for (const name of ['owner', 'operator', 'demo', 'twofactor']) {
    const ask = askAs(name)
    for (const one of ROUTES.filter(({ method }) => method === 'GET')) {
      const { status } = await ask(addressOf(one))
      if (status >= 500) failed.push(`${nameOf(one)} (${name}): ${errors.mock.lastCall?.[0]}`)
    }
  }
  expect(failed).toEqual([])
})

test('an order of an earlier version goes its way', async () => {
  errors.mockClear()
  const ask = askAs('owner')
  const { id } = await ordersToSend(ask).takeOrder(({ marketplace }) => marketplace === 'prom')
  for (const step of ['np-auto', 'mark-paid', 'fiscal-receipt', 'customer-return'])
    expect((await ask(`POST /api/orders/${id}/${step}`, { now: true })).status, step).toBeLessThan(300)
  // What comes due by itself fails without failing a request.
  expect(errors.mock.calls).toEqual([])
})

test('every kind of record has a line (`npx vitest run service/olderFolder -u` adds it)', async () => {
  const lines = [...known, ...newKinds].map(([kind, fields]) => `${kind}: ${[...fields].sort().join(' ')}\n`)
  await expect(lines.sort().join('')).toMatchFileSnapshot(LIST)
})
