/** The place of a public page that is not built yet: `load: standIn('Блог')`. */
export const standIn =
  (title: string, text = 'Тут зʼявиться більше зовсім скоро.') =>
  async () => {
    const { StandInPage } = await import('./StandInPage')
    return { default: () => <StandInPage title={title}>{text}</StandInPage> }
  }
