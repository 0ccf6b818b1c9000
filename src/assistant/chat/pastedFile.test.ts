/*
 * A clipboard with one file yields that file when its text is empty or repeats the file's name,
 * and nothing for other text.
 */
import { expect, test } from 'vitest'
import { pastedFile } from './pastedFile'

test.each([
  ['a picture', '', true],
  ['a copied file', 'image.png', true],
  ['cells of a table', 'A-17\t350', false],
])('%s is pasted as a file: %s', (_, text, isFile) => {
  const file = new File([], 'image.png')
  const clipboard = { files: [file] as unknown as FileList, getData: () => text }
  expect(pastedFile(clipboard)).toBe(isFile ? file : undefined)
})
