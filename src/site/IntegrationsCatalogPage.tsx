/*
 * Lists the integrations by group, each group as a heading with its chips. It takes no properties
 * and keeps no state: the content lists decide what is shown. IntegrationPage also draws it when a
 * slug has no page of its own.
 */
import { INTEGRATION_GROUPS } from './content/integrationGroups'
import { ACTIVE_INTEGRATIONS } from './content/integrations'
import { SectionHead } from './frame/primitives'
import { PageSection } from './marketing/blocks'
import { IntegrationChips } from './marketing/IntegrationChip'
import { MarketingLayout } from './marketing/MarketingLayout'

export default function IntegrationsCatalogPage() {
  // Goes into both the page title and the main heading, so the two show the same number. It is
  // counted from ACTIVE_INTEGRATIONS, whereas the chips below come from INTEGRATION_GROUPS.
  const count = ACTIVE_INTEGRATIONS.length
  return (
    <MarketingLayout
      title={`Інтеграції Kordyx: ${count} сервісів — Prom, Rozetka, Нова Пошта, Checkbox, Monobank`}
      description="Маркетплейси, свій сайт, доставка, каси, оплати, чати й дзвінки. Для кожної інтеграції — кроки підключення."
      path="/integrations"
      trail={[['Інтеграції']]}
    >
      <PageSection>
        <SectionHead
          as="h1"
          title={`${count} інтеграцій, що вже працюють`}
          lead="Майданчики, сайти, доставка, каси, оплати й чати підключаються в налаштуваннях ФОПа. Натисніть на інтеграцію, щоб побачити, як підключити."
        />
        <div className="site-stack">
          {INTEGRATION_GROUPS.map(({ group, items }) => (
            <section key={group} className="integration-group">
              <h2 className="site-eyebrow" data-tone="dim">
                {group}
              </h2>
              <IntegrationChips items={items} />
            </section>
          ))}
        </div>
      </PageSection>
    </MarketingLayout>
  )
}
