/*
 * Shows the privacy policy, a Markdown document imported as a raw string, inside the common legal
 * layout.
 */
import { LegalPageLayout } from './legal/LegalPageLayout'
import policy from './legal/policy.uk.md?raw'
import { Prose } from './prose/Prose'

export default function PrivacyPolicyPage() {
  return (
    <LegalPageLayout title="Політика конфіденційності" updated="24 червня 2026" path="/privacy">
      <Prose source={policy} />
    </LegalPageLayout>
  )
}
