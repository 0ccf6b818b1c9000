import { useEffect } from 'react'
import { writeText } from '@/core/storage'
import { storedTheme } from '@/core/theme'
import { StandInPage } from './StandInPage'

const DOCUMENTS: Record<string, string> = { terms: 'Публічний договір', privacy: 'Політика конфіденційності' }

export default function LandingStandIn() {
  // The look of the first visit carries over to sign-in and to the workspace.
  useEffect(() => writeText('theme', storedTheme('dark')), [])
  const asked = typeof location === 'undefined' ? null : new URLSearchParams(location.search).get('legal')
  const title = asked && Object.hasOwn(DOCUMENTS, asked) ? DOCUMENTS[asked] : null
  if (title) return <StandInPage title={title}>Текст документа зʼявиться тут незабаром.</StandInPage>
  return (
    <StandInPage isStart title={'Усі продажі в\u00a0одному вікні'}>
      Замовлення з Prom, Rozetka, власного сайту та соцмереж, накладні, склад, чеки й чати з покупцями — разом.
    </StandInPage>
  )
}
