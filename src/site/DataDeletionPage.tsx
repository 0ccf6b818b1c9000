/*
 * Shows the data deletion text, a Markdown document imported as a raw string, inside the common
 * legal layout.
 */
import deletion from './legal/deletion.uk.md?raw'
import { LegalPageLayout } from './legal/LegalPageLayout'
import { Prose } from './prose/Prose'

export default function DataDeletionPage() {
  return (
    <LegalPageLayout title="Видалення даних" updated="24 червня 2026" path="/data-deletion">
      <Prose source={deletion} />
    </LegalPageLayout>
  )
}
