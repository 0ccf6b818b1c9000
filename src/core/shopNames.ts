/** Registers write it out: where a name is cut, every ФОП would then read the same. */
export const shortFop = (name: string) => name.replace(/^фізична особа\S*/i, 'ФОП')

/** For rows, where each ФОП stands in a column of them. */
export const shopInRow = (name: string) => shortFop(name).replace(/^ФОП\s+/i, '')
