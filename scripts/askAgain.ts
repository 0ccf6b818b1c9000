import type { Plugin } from 'vite'

const ASKED = 'baseModule()'

/** As text, since it becomes part of Vite's own. Each address that has failed gets one more sign. */
const AGAIN = `const next = {}
const askAgain = (problem) => {
  const [file] = /http\\S+js/.exec(problem) ?? []
  return import(/* @vite-ignore */ next[file] ??= file + '?').catch(() => {
    next[file] += '?'
    throw problem
  })
}
`

/** Browsers may remember for good that a file has not come, so each later one that fails is asked for by a new address. */
export function askAgain(): Plugin {
  return {
    name: 'ask-again',
    apply: 'build',
    transform: {
      filter: { id: /vite\/preload-helper\.js$/ },
      handler(code) {
        if (!code.includes(ASKED)) throw new Error(`Vite asks for later files otherwise than by ${ASKED}`)
        return { code: AGAIN + code.replace(ASKED, `${ASKED}.catch(askAgain)`), map: null }
      },
    },
  }
}
