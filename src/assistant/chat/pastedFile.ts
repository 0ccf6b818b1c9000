/** Cells and text of an office program come with a picture of themselves, a copied file with its name as text. */
export function pastedFile(clipboard: Pick<DataTransfer, 'files' | 'getData'>): File | undefined {
  const [file] = clipboard.files
  const text = clipboard.getData('text/plain')
  return text && text !== file?.name ? undefined : file
}
