import { answer } from '../questions'
import { expect, signIn, test } from '../service'
import { findRow } from '../stock/stockPage'
import { confirmWith, press } from './productionPage'

test('a new maker gets from the guide to goods in stock at their cost', async ({ page }) => {
  test.slow()
  await signIn(page, 'mode')
  await page.goto('/#production')
  const dialog = page.getByRole('dialog')
  const fill = (label: string, text: string) => dialog.getByLabel(label).fill(text)
  const closed = () => expect(dialog).toHaveCount(0)
  async function finishWith(name: string) {
    await confirmWith(page, name)
    await closed()
  }
  async function close() {
    await expect(async () => {
      await page.keyboard.press('Escape')
      await expect(dialog).toHaveCount(0, { timeout: 2_000 })
    }).toPass()
  }

  await dialog.getByRole('radio', { name: /Спільний склад/ }).check()
  await dialog.getByRole('button', { name: /реальна/ }).click()
  await dialog.getByRole('button', { name: /Один артикул/ }).click()
  await finishWith('Зберегти вибір')

  await press(page, /Постачальник сировини/)
  await press(page, 'Постачальник')
  await fill('Назва', 'Льонокомбінат')
  await finishWith('Зберегти')
  await press(page, 'Залишки')
  await press(page, 'Сировина')
  await expect(dialog.getByLabel('Код / артикул')).toBeFocused()
  await page.keyboard.type('LN')
  await fill('Назва', 'Льон')
  await finishWith('Зберегти')
  await expect(page.getByText('Як почати з виробництвом')).toBeHidden()

  await press(page, 'Закупівлі')
  await press(page, 'Закупка')
  await dialog.getByRole('combobox', { name: /^Постачальник/ }).selectOption('Льонокомбінат')
  await dialog.getByRole('combobox', { name: 'Сировина' }).selectOption('LN · Льон')
  await fill('Кількість', '100')
  await fill('Ціна', '85')
  await fill('Доп. витрати', '500')
  await confirmWith(page, 'Створити')
  await fill('Прийняти: LN', '40')
  await confirmWith(page, 'Прийняти вказане')
  await confirmWith(page, 'Прийняти все')
  await answer(page, 'Прийняти все')
  await expect(dialog).toContainText('Усю сировину прийнято')
  await close()
  await press(page, 'Постачальники')
  await press(page, /^Льонокомбінат/)
  await fill('Сума, ₴', '4 500')
  await confirmWith(page, 'Оплатити')
  await expect(dialog).toContainText(/борг 4\s500/)
  await close()

  await press(page, 'Рецепти')
  await press(page, 'Рецепт')
  await fill('SKU готового товару', 'TOWEL')
  await fill('Випуск, шт', '10')
  await dialog.getByRole('combobox', { name: 'Сировина' }).selectOption('LN · Льон')
  await fill('Кількість', '4')
  await fill('Вартість праці', '90')
  await finishWith('Зберегти рецепт')

  await press(page, 'Замовлення')
  await press(page, 'Конвеєр')
  await press(page, 'Замовлення')
  await dialog.getByRole('combobox', { name: /^Рецепт/ }).selectOption('TOWEL')
  await fill('Кількість', '20')
  await page.keyboard.press('Enter')
  await expect(dialog.getByLabel(/^Назва/)).toBeFocused()
  await confirmWith(page, 'Створити')
  await dialog.getByRole('combobox', { name: 'Виконавець' }).selectOption({ index: 1 })
  await fill('Брак, шт', '2')
  await confirmWith(page, 'Завершити виробництво')
  await answer(page, 'Завершити')
  // 8 × 90 of linen with its delivery and 180 of labour, borne by 18 pieces.
  await expect(dialog).toContainText(/Собів \/ од50\s₴.*\+18 шт/)
  await close()

  await press(page, 'Витрати')
  await expect(page.locator('.prod-screen')).toContainText(/Куплено сировини4\s500.*Собівартість випуску900/)
  await press(page, 'Сировина')
  await press(page, 'Інвентаризація')
  await fill('Факт: LN', '91,5')
  await expect(dialog).toContainText(/Сумарна розбіжність\s[-−]45\s₴/)
  await finishWith('Провести інвентаризацію')

  await page.goto('/#stock')
  await expect((await findRow(page, 'TOWEL')).qty).toContainText('18')
})
