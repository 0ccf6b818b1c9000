/*
 * Draws the form for checking a data-deletion request and embeds its script as raw text, so it
 * works on a page without React.
 */
import script from './deletionStatus.js?raw'

/**
 * The script looks up the ids `code` and `result`, so rename them in both places.
 */
export const DeletionStatusForm = () => (
  <section className="status">
    <b>Статус запиту на видалення / Deletion request status</b>
    <label htmlFor="code">
      Введіть код підтвердження, отриманий від Meta / Enter the confirmation code you received from Meta.
    </label>
    <form id="status-form">
      <input
        id="code"
        name="code"
        placeholder="Код підтвердження / Confirmation code"
        autoComplete="off"
        maxLength={32}
      />
      <button type="submit">Перевірити / Check</button>
    </form>
    <p id="result" role="status" aria-live="polite" />
    <script type="module">{script}</script>
  </section>
)
