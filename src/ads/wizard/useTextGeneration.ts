/*
 * Asks for AI texts and puts them into the wizard's state if they still fit it. A request starts
 * from the button, which may ask for consent first, or from an effect when the texts step is shown
 * with no primary texts. Both go through `generate`, which sets the `hasAsked` flag that holds
 * back the effect.
 */
import { type Dispatch, type SetStateAction, useEffect, useEffectEvent, useRef, useState } from 'react'
import { haveSameTexts, textsOf } from '../adsFormat'
import { generateAdTexts } from '../campaignData'
import type { Toast } from '../hub/tabs'
import { useToastedWrite } from '../hub/useHubToast'
import { type CampaignWizardState, STEP } from './wizardState'

const ASK_ANEW = 'Тексти буде замінено новими, і ваші правки пропадуть. Продовжити?'
const BY_AI = 'Тексти написав ШІ з опису товару. Перевірте факти перед запуском.'

/** Every generation is paid for: the wizard itself remembers that it has asked, whichever step is shown meanwhile. */
export function useTextGeneration(
  { projectId, texts: asked, written, step }: CampaignWizardState,
  setState: Dispatch<SetStateAction<CampaignWizardState>>,
  toast: Toast,
) {
  const [note, setNote] = useState('')
  const { run, isBusy } = useToastedWrite(toast)
  const hasAsked = useRef(false)

  const generate = () =>
    run(async () => {
      // Set before the request and not taken back on failure, so a failed generation is not
      // repeated by itself.
      hasAsked.current = true
      setNote('')
      // `asked` is the object from the render that started the request. Typing makes a new object,
      // so even typing a word and deleting it makes the answer's texts be left out.
      const { texts, ai } = await generateAdTexts(Number(projectId))
      // Not over what was typed or saved meanwhile, nor for another product.
      setState((known) =>
        known.projectId === projectId && known.texts === asked && known.step !== STEP.launch
          ? { ...known, texts, written: texts }
          : known,
      )
      setNote(ai?.used_ai ? BY_AI : ai?.error || 'Тексти зібрано з назви і ціни')
    })

  function generateAnew() {
    const hasOwn = textsOf(asked).length > 0 && !haveSameTexts(asked, written)
    if (!hasOwn || confirm(ASK_ANEW)) void generate()
  }

  // Turns true again when a request ends, which runs the effect once more; `hasAsked` then stops a
  // second paid request.
  const isDue = step === STEP.texts && !isBusy
  // Sees the latest texts without being a dependency, so emptying the list does not start a
  // generation.
  const generateFirst = useEffectEvent(() => {
    if (projectId && asked.primary.length === 0 && !hasAsked.current) void generate()
  })
  useEffect(() => {
    if (isDue) generateFirst()
  }, [isDue])

  /** For another product, or a new start. */
  function askAnew() {
    hasAsked.current = false
    setNote('')
  }
  return { generate: generateAnew, isBusy, note, askAnew }
}
