import { expect, test } from '../service'

test('a missing picture or film is not found; an address that names a page gets the start page', async ({
  request,
}) => {
  for (const address of ['/brands/nobody.svg', '/films/intro.mp4?v=2'])
    expect((await request.get(address)).status()).toBe(404)
  for (const address of ['/login', '/reset-password?token=a.png'])
    expect(await (await request.get(address)).text()).toContain('<!doctype html>')
})
