import { revokePickLink } from '../orderData'

/** False: the user thought better of it. */
export async function askToRevoke(linkId: number): Promise<boolean> {
  if (!confirm('Відкликати посилання? Комірник більше не зможе його відкрити.')) return false
  await revokePickLink(linkId)
  return true
}
