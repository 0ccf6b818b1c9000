import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

const FRONT = 'node_modules/lucide-react/dist/esm/lucide-react.mjs'
const IMPORT = /import\s*\{([^}]*)\}\s*from\s*['"]lucide-react['"];?/

/** By each name of an icon, the file that has its strokes. */
function iconFiles() {
  const files = new Map<string, string>()
  const lines = readFileSync(FRONT, 'utf8').matchAll(/export \{([^}]*)\} from '\.\/icons\/([\w-]+)\.mjs'/g)
  for (const [, names = '', file = ''] of lines)
    for (const [, name = ''] of names.matchAll(/default as (\w+)/g)) files.set(name, file)
  return files
}

type Attributes = Record<string, string>

/**
 * Writes an icon's few strokes into each module that shows it. As modules of their own the icons weigh twice as much:
 * half of that ties them to the others.
 */
export function inlineIcons(): Plugin {
  let files: Map<string, string> | undefined
  return {
    name: 'inline-icons',
    apply: 'build',
    transform: {
      filter: { code: IMPORT },
      async handler(code) {
        files ??= iconFiles()
        const [statement = '', list = ''] = IMPORT.exec(code) ?? []
        const icons: string[] = []
        for (const [, name = '', as = name] of list.matchAll(/(\w+)(?:\s+as\s+(\w+))?/g)) {
          const { __iconData: icon } = await import(`lucide-react/icons/${files.get(name)}`)
          const strokes = icon.node.map(([tag, { key, ...shape }]: [string, Attributes]) => [tag, shape])
          icons.push(`const ${as} = /* @__PURE__ */ drawnIcon(${JSON.stringify(strokes)});`)
        }
        const first = "import { drawnIcon } from '/src/ui_kit/drawnIcon.ts';"
        return { code: code.replace(statement, () => first + icons.join('')), map: null }
      },
    },
  }
}
