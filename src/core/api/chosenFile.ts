import { formWith } from './upload'

const CHANGED = 'Файл змінили після вибору. Оберіть його ще раз.'

/**
 * The body of an upload, for a file that was looked at before: browsers don't send one that has been changed since it was
 * chosen, and call that a lost network.
 */
export async function formWithChosen(file: File, fields?: Parameters<typeof formWith>[1]): Promise<FormData> {
  const sign = file.slice(0, 1).arrayBuffer()
  await sign.catch(() => {
    throw new Error(CHANGED)
  })
  return formWith(file, fields)
}
