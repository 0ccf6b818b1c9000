import { useState } from 'react'
import { useWrite } from '@/core/api/useWrite'
import { startingShop, useShops } from '@/core/shop'
import {
  type IbanTemplateRecord,
  linkAmount,
  receiverOf,
  receiverProblem,
  typedReceiver,
  USUAL_PURPOSE,
} from '../paymentLink'
import {
  createPaymentLink,
  currentReceiver,
  deleteIbanTemplate,
  saveIbanTemplate,
  useIbanTemplates,
} from '../paymentLinkData'
import { OTHER_RECEIVER, templateChoice } from './ReceiverChoice'
import type { TypedReceiver } from './ReceiverFields'

export interface MadeLink {
  url: string
  name: string
  amount: string
}

/** The form of a link to one of the account's own receivers, or to any other. It outlives the link that it makes. */
export function useLinkForm() {
  const shops = useShops().shops?.filter(({ legal_name, iban, edrpou }) => legal_name && iban && edrpou) ?? []
  const templatesRead = useIbanTemplates()
  const templates = templatesRead.data?.items ?? []
  const [chosen, setChosen] = useState<string | null>(null)
  const [typed, setTyped] = useState<TypedReceiver>({ name: '', code: '', iban: '' })
  const [fields, setFields] = useState({ amount: '', purpose: USUAL_PURPOSE, isKept: true })
  const [made, setMade] = useState<MadeLink | null>(null)
  const { write, isRunning, error, setError } = useWrite()

  const template = templates.find((one) => templateChoice(one) === chosen)
  const isOwn = !template && chosen !== OTHER_RECEIVER
  const shop = isOwn ? (shops.find(({ id }) => String(id) === chosen) ?? startingShop(shops)) : undefined
  const change = (part: Partial<typeof fields>) => setFields({ ...fields, ...part })

  function choose(choice: string) {
    setChosen(choice)
    const purpose = templates.find((one) => templateChoice(one) === choice)?.purpose
    if (purpose) change({ purpose })
  }

  /** Chooses it as well: the account's own receivers may only come now. */
  function typeReceiver(receiver: TypedReceiver) {
    setTyped(receiver)
    setChosen(OTHER_RECEIVER)
  }

  async function create() {
    const receiver = shop ? receiverOf(shop) : typedReceiver(template ?? typed)
    const problem = receiverProblem(receiver, 'Впишіть отримувача — ПІБ або назву ФОП')
    if (problem) return setError(problem)
    const amount = linkAmount(fields.amount)
    if (amount === null || (amount && !Number(amount)))
      return setError('Сума — число більше нуля, або залиште порожньою')
    const purpose = fields.purpose.trim()
    await write(async () => {
      if (shop) await currentReceiver(shop)
      const { receiver_name: name, receiver_iban: iban, receiver_code: code } = receiver
      const url = await createPaymentLink({ shop_id: shop?.id ?? null, ...receiver, amount, purpose })
      setMade({ url, name, amount })
      // The link is good also where its template could not be kept.
      if (!shop && !template && fields.isKept) saveIbanTemplate({ name, iban, code, purpose }).catch(() => {})
    })
  }

  return {
    shops,
    templates,
    isTemplateListMissing: !templatesRead.data && Boolean(templatesRead.error),
    rereadTemplates: () => templatesRead.mutate(),
    template,
    choice: template ? templateChoice(template) : String(shop?.id ?? OTHER_RECEIVER),
    choose,
    typed,
    typeReceiver,
    fields,
    change,
    isBusy: isRunning('write'),
    error,
    create,
    deleteTemplate: ({ id, ...kept }: IbanTemplateRecord) =>
      write(() => deleteIbanTemplate(id), {
        key: `delete:${id}`,
        undo: () => ({ done: `Шаблон «${kept.name}» видалено`, back: () => saveIbanTemplate(kept) }),
      }),
    made,
    beginAnother: () => setMade(null),
  }
}
export type LinkForm = ReturnType<typeof useLinkForm>
