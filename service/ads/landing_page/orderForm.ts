/*
 * Draws the order form of a landing, with the product summary beside it. The page script finds its
 * parts by field names, classes and data attributes and sends the order itself, so those names are
 * a contract between the two.
 */
import { type AdProduct, isInStock } from '../adProducts'
import { html, type Markup } from './html'
import { icon } from './icons'
import { type PageFacts, photoAt, priceTag, SOLD_OUT } from './pageFacts'

/**
 * The name serves three ends: the script finds the box by it, asks /lp/places/ with it, and the
 * input carries it. The typed text is only for the eye; the order carries the reference of the
 * chosen entry.
 */
const directoryField = (name: string, label: string, placeholder: string) => html`
  <div class="lookup" data-lookup="${name}">
    <label>${label}<input name="${name}" placeholder="${placeholder}" autocomplete="off" maxlength="200" required></label>
    <div class="choices" hidden></div>
  </div>`

/** Nothing is chosen beforehand: whoever doesn't look would get a size that he never meant. */
const sizeField = ({ sizes }: AdProduct) =>
  sizes &&
  html`<label>Розмір<select name="size" required><option value="" selected disabled hidden>Оберіть розмір</option>${sizes.map(
    (one) =>
      html`<option value="${one.size}" data-price="${one.price}" ${!isInStock(one) && 'disabled'}>${one.size}${!isInStock(one) && ' — немає'}</option>`,
  )}</select></label>`

/**
 * A draft has a null address, which is written as an empty attribute; the script then shows a
 * notice and sends nothing. data-price starts with the product's price, follows the chosen size
 * and is sent along as the price the buyer saw. When the product is out of stock, the button is
 * disabled and says so.
 */
export function orderForm(page: PageFacts, heading: Markup, buttonText: string) {
  const { product, orderAddress } = page
  const isThere = isInStock(product)
  return html`<div class="pair">
    <div>${heading}<div class="summary card">${photoAt(page, 0)}<div><p>${product.name}</p>${priceTag(page)}</div></div></div>
    <form class="card" method="post" data-address="${orderAddress}" data-price="${product.price}">
      <fieldset>
        ${sizeField(product)}
        <label>Імʼя та прізвище<input name="buyer" autocomplete="name" maxlength="120" required></label>
        <label>Телефон<input name="phone" type="tel" autocomplete="tel" placeholder="+380" maxlength="30" required></label>
        ${directoryField('city', 'Місто', 'Почніть вводити назву')}
        ${directoryField('branch', 'Відділення Нової Пошти', 'Номер або вулиця')}
        <p class="problem" role="alert"></p>
        <button class="button" ${!isThere && 'disabled'}>${isThere ? buttonText : SOLD_OUT}</button>
        <small>Оплата при отриманні. Надсилаючи форму, ви погоджуєтесь на обробку даних для доставки.</small>
      </fieldset>
      <div class="thanks" tabindex="-1" hidden>
        ${icon('check')}<h3>Дякуємо! Замовлення прийнято</h3>
        <p>Номер замовлення — <b></b>. Ми звʼяжемося з вами, щоб підтвердити відправку.</p>
      </div>
    </form>
  </div>`
}
