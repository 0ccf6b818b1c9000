import { settled } from '../../scripts/settled.mjs'
import { MEMBER_SECTIONS, PAGE_SECTIONS } from '../../src/core/access'
import { CUSTOM_ROLE, ROLE_PRESETS } from '../../src/core/roles'
import { signInWith } from '../members'
import { pressEverything } from '../pressEverything'
import { expect, test } from '../service'

// A control that is there for somebody who may not use it ends in "Немає права".

const TO_LOOK_ONLY = { sections: [...MEMBER_SECTIONS], actions: [], hidden_fields: [], bank: true }

for (const { key: role, label, rights = TO_LOOK_ONLY } of ROLE_PRESETS) {
  const name = role === CUSTOM_ROLE ? 'Who may only look' : label
  const pages = Object.entries(PAGE_SECTIONS).filter(([, section]) => rights.sections.includes(section))
  for (const address of [...pages.map(([page]) => `/#${page}`), '/#settings', '/?native=1'])
    test(`${name} is refused nothing that ${address} offers`, async ({ page }) => {
      test.slow()
      await signInWith(page, rights)
      if (address.includes('native')) await page.setViewportSize({ width: 390, height: 844 })
      await page.goto(address)
      await settled(page)
      expect(await pressEverything(page)).toEqual([])
    })
}
