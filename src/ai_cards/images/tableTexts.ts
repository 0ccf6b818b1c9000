export const tableRows = (text: string): string[][] =>
  text
    .split('\n')
    .map((line) =>
      line
        .split(/[;\t]|\s{2,}/)
        .map((cell) => cell.trim())
        .filter(Boolean),
    )
    .filter((cells) => cells.length > 0)

/** The characteristics that stay true of every piece, as the text of a table. */
export const specsTableText = (specs: Record<string, string>) =>
  Object.entries(specs)
    .filter(([name]) => !/гарант|стан|состояние/i.test(name))
    .slice(0, 10)
    .map((cells) => cells.join('; '))
    .join('\n')
