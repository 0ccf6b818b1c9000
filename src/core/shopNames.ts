/** Registers write it out: where a name is cut, every ФОП would then read the same. */
export const shortFop = (name: string) => name.replace(/^фізична особа\S*/i, 'ФОП')

/** For rows, where each ФОП stands in a column of them. */
export const shopInRow = (name: string) => shortFop(name).replace(/^ФОП\s+/i, '')

/** For narrow rows, where the browser's cut would leave the surname alone: initials tell the ФОПи of one family apart. */
export function shortShop(shopName: string) {
  const name = shopInRow(shopName)
  if (name.length <= 10) return name
  return name
    .replace(/^(\S{9})\S{2,}$/, '$1…')
    .replace(/^(\S{5})\S{2,} /, '$1… ')
    .replace(/ [·« ]*(\S)\S*/g, ' $1')
}
