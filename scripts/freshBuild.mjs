import { build } from './setup.mjs'

/** One test file alone would else try the client that was built last. Takes no time when nothing has changed since. */
export default async function freshBuild() {
  const { status, output } = await build()
  if (status !== 0) throw new Error(output)
}
