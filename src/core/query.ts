type Value = string | number | boolean | null | undefined

/** What stands behind the "?" of an address. An empty, false or missing field asks for nothing, and is left out. */
export function queryOf(fields: Record<string, Value>): string {
  const asked = Object.entries(fields).filter(([, value]) => value || value === 0)
  return new URLSearchParams(asked.map(([name, value]) => [name, String(value)])).toString()
}
