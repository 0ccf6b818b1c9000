/** Asked before something typed goes with its form. */
export const isLossAccepted = () => window.confirm('Закрити без збереження? Введене буде втрачено.')
