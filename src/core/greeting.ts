/**
 * Puts the reader's name in the place of its variable. Where it isn't known, the comma that stood beside it goes as well:
 * "Вітаємо, {name}!" is "Вітаємо!" and "{name}, дякуємо" is "Дякуємо". Straight after a word, as in "Вітаємо{name}!", the
 * name brings a comma of its own.
 */
export function withName(text: string, variable: string, name: string | null | undefined): string {
  const token = `\\{${variable}\\}`
  const known = name?.trim()
  if (known)
    return text.replace(new RegExp(`(\\p{L}?)${token}`, 'gu'), (_, letter) => (letter ? `${letter}, ` : '') + known)
  return text
    .replace(
      new RegExp(`(^|\\n|[^\\p{L}\\p{N},\\s]\\s*)${token}[,.!]?[^\\S\\n]*(\\p{L}?)`, 'gu'),
      (_, before, letter) => before + letter.toUpperCase(),
    )
    .replace(new RegExp(`,?[^\\S\\n]*${token}`, 'gu'), '')
}
