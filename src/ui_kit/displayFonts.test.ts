/*
 * Compares the families that `declareDisplayFonts` registers with those that the style sheets of
 * two folders name. The stubbed `FontFace` only notes each family, so no browser is needed.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { declareDisplayFonts } from './displayFonts'

test('every face that the ad tools and the console name is fetched', () => {
  // These two are not declared by the function under test.
  const declared = new Set(['Geist', 'Geist Mono'])
  vi.stubGlobal('document', { fonts: { add() {} } })
  vi.stubGlobal(
    'FontFace',
    class {
      constructor(family: string) {
        declared.add(family)
      }
    },
  )
  declareDisplayFonts()
  const styles = ['src/ads', 'src/operator'].flatMap((folder) =>
    (readdirSync(folder, { recursive: true }) as string[])
      .filter((name) => name.endsWith('.css'))
      .map((name) => readFileSync(`${folder}/${name}`, 'utf8')),
  )
  const named = styles.join().match(/(?<=(font|--ah-)[^;{]*")[A-Z][A-Za-z ]+(?=")/g) ?? []
  // Without a match the next check would pass on an empty list.
  expect(named).toContain('Marck Script')
  expect(named.filter((family) => !declared.has(family))).toEqual([])
})
