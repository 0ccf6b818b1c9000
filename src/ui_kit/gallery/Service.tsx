/*
 * Shows the links in both their layouts and, in a wide row, the channel card; it holds no state of
 * its own.
 */
import { SocialLinks } from '../SocialLinks'
import { TelegramChannelCard } from '../TelegramChannelCard'
import { Section, Show } from './Show'

export default function Service() {
  return (
    <Section title="Від сервісу">
      <Show name="SocialLinks">
        <SocialLinks label="Ми в мережах" />
        <SocialLinks vertical />
      </Show>
      <Show name="TelegramChannelCard" wide>
        <TelegramChannelCard />
      </Show>
    </Section>
  )
}
