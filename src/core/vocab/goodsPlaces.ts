import { entryOf } from '../collections'
import { CHANNELS, isChannel } from './channels'

const OWN_WORDS = { rozetka: 'Rozetka', manual: 'Свій', allo: 'Allo' }
/** Where goods are offered, as lists of products call it. */
export const goodsPlace = (key: string) => entryOf(OWN_WORDS, key) ?? (isChannel(key) ? CHANNELS[key].shortLabel : key)
