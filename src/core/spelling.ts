/** What nobody has filled in: a missing link, or a variable such as "{ttn}". No buyer may get it. */
export const gapIn = (text: string) => /\[URL\]|\{\p{L}[\p{L}_ ]*\}/iu.exec(text)

type Named = readonly [name: string, variable: string]

const plainName = (name: string) =>
  name
    .trim()
    .toLowerCase()
    .replace(/['’ʼ`]/g, '')
    .replace(/\s+/g, '_')

/**
 * Who types a variable by hand writes "{ім'я}" or "{імя}": keyboards have no "ʼ". A buyer would get it just so.
 * `otherNames` are what somebody may call it instead.
 */
export function spelling(variables: readonly string[], otherNames: readonly Named[] = []) {
  const names: Named[] = [...otherNames, ...variables.map((name): Named => [name, name])]
  const meant = new Map(names.map(([name, variable]) => [plainName(name), variable]))
  return (text: string): string =>
    text.replace(/\{([^{}]+)\}/g, (token, typed) => {
      const variable = meant.get(plainName(typed))
      return variable ? `{${variable}}` : token
    })
}
