import { expect, test } from 'vitest'
import { commonOf } from '../core/facts'
import { startTestService } from '../testService'

const { askAsStranger, records } = startTestService()
const leadsOf = (name: string) => records.change((open) => commonOf(open).contactLead.where('name', name))

test('a request is kept once, with the campaign that brought the visitor', async () => {
  const cookie = `kx_attr=${encodeURIComponent('s=tiktok&c=autumn')}`
  const send = () =>
    askAsStranger('POST /api/contact', { name: ' Олена ', email: '', phone: ' 0671234567', message: '' }, { cookie })
  expect([(await send()).status, (await send()).status]).toEqual([200, 200])
  expect(leadsOf('Олена')).toMatchObject([{ phone: '0671234567', source: 'джерело: tiktok · autumn', called_at: null }])
})

test.each([
  [{ name: ' ', phone: '0671234567' }, 422],
  [{ name: 'Ігор', message: '  ' }, 422],
  [{ name: 'refused', phone: '0671234567' }, 400],
])('%o leaves no lead', async (contact, status) => {
  expect((await askAsStranger('POST /api/contact', contact)).status).toBe(status)
  expect(leadsOf(contact.name.trim())).toEqual([])
})
