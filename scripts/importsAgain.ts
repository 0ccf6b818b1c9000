import type { Plugin } from 'vite'

/** Every page that fetches bundles later loads `main` first, which runs only once it is called. */
const LOAD = 'self.importAgain=e=>import(e).catch(()=>import(e+`?`+Date.now()));'

/**
 * Browsers may remember for good that a file has not come. A bundle that fails is asked for by another address as well, so
 * that the next press opens what the last one could not.
 */
export const importsAgain = (): Plugin => ({
  name: 'imports-again',
  generateBundle: {
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type !== 'chunk') continue
        const code = file.code.replace(/(?<![\w$.])import\((?=`\.\/)/g, 'importAgain(')
        file.code = file.name === 'main' ? code + LOAD : code
      }
    },
  },
})
