/** The same write; its failure is also told by the browser's alert. */
export async function alerting(text: string, writing: Promise<unknown>): Promise<void> {
  try {
    await writing
  } catch (problem) {
    alert(text)
    throw problem
  }
}
