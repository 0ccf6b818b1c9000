/*
 * Shows the public offer in the common legal layout. Its title and text come from LEGAL_DOCUMENTS
 * and go through OfferLines, not through the Markdown renderer the other legal pages use.
 */
import { LegalPageLayout } from './legal/LegalPageLayout'
import { OfferLines } from './legal/OfferLines'
import { LEGAL_DOCUMENTS } from './legalDocuments'

export default function PublicOfferPage() {
  const { title, content } = LEGAL_DOCUMENTS.offer
  return (
    <LegalPageLayout title={title} updated="30 вересня 2026" path="/terms">
      <OfferLines content={content} />
      <p>
        Див. також: <a href="/privacy">Політика конфіденційності</a> · <a href="/data-deletion">Видалення даних</a>
      </p>
    </LegalPageLayout>
  )
}
