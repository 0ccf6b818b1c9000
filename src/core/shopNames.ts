/** Registers write it out: where a name is cut, every ФОП would then read the same. */
export const shortFop = (name: string) => name.replace(/^фізична особа( [-–—] )?\S*/i, 'ФОП')

/** For rows, where each ФОП stands in a column of them. */
export const shopInRow = (name: string) => shortFop(name).replace(/^ФОП\s+/i, '')

/**
 * For narrow rows, where the browser's cut would leave a surname alone: initials tell the ФОПи of one family apart, and
 * the number of a second cabinet stays.
 */
export function shortShop(shopName: string) {
  const name = shopInRow(shopName).trim()
  if (name.length <= 11) return name
  const [surname = '', ...others] = name.split(/[\s·«]+/)
  const initials = others.map((word) => (/^\d/.test(word) ? ` ${word[0]}` : `${word[0]}.`)).join('')
  return surname.length > 5 && initials
    ? `${surname.length > 6 ? `${surname.slice(0, 5)}.` : surname} ${initials}`
    : name.replace(/^(.{6}).*( \d)$|^(.{9}).*/, '$1$3…$2')
}
