import { readdirSync } from 'node:fs'

const folder = new URL('screens/', import.meta.url)
const lists = await Promise.all(readdirSync(folder).map((name) => import(new URL(name, folder))))

/**
 * Screens that `npm run shots` knows: a file in screens/ for each subsystem, an entry for each picture.
 * key, address, account (its e-mail; none = signed out), and optionally `steps` that open what is to be seen and
 * `whole` for the whole page instead of the window, `tall` for a long window where a dialog scrolls by itself.
 */
export const SCREENS = lists.flatMap((list) => list.default)
