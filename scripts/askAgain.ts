import type { Plugin } from 'vite'

/** Every page that fetches files later loads `main` first, which runs only once it is called. */
const ASK = 'self.askAgain=e=>import(e).catch(()=>import(e+`?`+Date.now()));'

/**
 * Browsers may remember for good that a file has not come, so each later one that fails is asked for by a new address. That is
 * done where the file is named: who asks for it takes its content apart in his own way.
 */
export const askAgain = (): Plugin => ({
  name: 'ask-again',
  // Browsers keep a file for as long as its name is the same.
  augmentChunkHash: () => ASK,
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'chunk') continue
        const code = file.code.replace(/(?<![\w$.])import\((?=`\.\/)/g, 'askAgain(')
        file.code = file.name === 'main' ? code + ASK : code
      }
    },
  },
})
