/*
 * Lets the user put an order into a sales pipeline as a deal. The list of pipelines loads first,
 * the chosen pipeline's id then asks for its board, and the board gives the stages to choose from.
 * State holds only what was picked or typed; the pipeline, the stage and the title are worked out
 * from it on each render. Saving sends the deal through `useWrite`, whose error is shown in the
 * form, and reports to the parent only after success.
 */
import { Plus } from 'lucide-react'
import { useState } from 'react'
import { byStatus } from '@/core/api/failures'
import { ONLY_ONCE, useWrite } from '@/core/api/useWrite'
import { showToast } from '@/core/events'
import { fullName } from '@/core/format'
import type { OrderDetail } from '@/orders/order'
import { FieldRow, SelectField, TextField } from '@/ui_kit/Field'
import { FormDialog } from '@/ui_kit/FormDialog'
import { Loaded } from '@/ui_kit/Loaded'
import { Note } from '@/ui_kit/Note'
import { ReadProblem } from '@/ui_kit/ReadProblem'
import { chosenOf, dealSum, optionsOf } from './pipeline'
import { createDeal, usePipeline, usePipelines } from './pipelineData'

interface Props {
  order: OrderDetail
  /**
   * Gives the order its number where `order_id` is empty.
   */
  orderPk: number
  onClose: () => void
  /**
   * Called after a successful save. The dialog does not call `onClose` then, so closing it is up
   * to the parent.
   */
  onAdded: () => void
}

export default function AddOrderToPipelineDialog({ order, orderPk, onClose, onAdded }: Props) {
  const [pipelineChoice, setPipelineChoice] = useState('')
  const [stageChoice, setStageChoice] = useState('')
  const [typedTitle, setTypedTitle] = useState('')
  const { write, error, setError } = useWrite({ ...ONLY_ONCE, otherwise: byStatus })

  const list = usePipelines()
  const pipelines = list.data?.items ?? []
  const pipeline = chosenOf(pipelines, pipelineChoice)
  // Hooks must run on every render, so this one is also called while no pipeline is known, with an
  // undefined id.
  const board = usePipeline(pipeline?.id)
  const stages = board.data?.stages ?? []
  // The choice is not reset when the pipeline changes: it is looked up again among the stages of
  // the new board.
  const stage = chosenOf(stages, stageChoice)

  const number = order.order_id || String(orderPk)
  const client = fullName(order.client_first_name, order.client_last_name)
  const orderName = order.local_no ? `Замовлення №${order.local_no}` : `Замовлення #${number}`
  // An emptied field falls back to the suggested title, so only a title of spaces counts as
  // missing. An order with `local_no` 7 and no client name suggests «Замовлення №7».
  const title = typedTitle || (client ? `${client} · ${orderName}` : orderName)

  async function save() {
    // `canSubmit` already asks for a stage; this check also assures the types below that both are
    // there.
    if (!pipeline || !stage) return setError('Обери воронку і стадію')
    // A total of 0 is sent as null, that is, as a deal without a sum.
    const deal = {
      pipeline_id: pipeline.id,
      stage_id: stage.id,
      title: title.trim(),
      value_uah: order.amount_total || null,
      customer_id: order.customer_id ?? null,
      order_id: number,
      order_marketplace: order.marketplace,
    }
    // The toast stands after the awaited call, so a rejected `createDeal` skips it.
    const add = async () => {
      await createDeal(deal)
      showToast({ ok: true, title: 'Угоду додано', text: `${pipeline.name} · ${stage.name}` })
    }
    if (await write(add)) onAdded()
  }

  return (
    <FormDialog
      icon={Plus}
      title="Додати у воронку"
      subtitle={order.local_no ? `${orderName} · #${number}` : orderName}
      maxWidth={500}
      zIndex={1310}
      submitLabel="Додати"
      busyLabel="…"
      canSubmit={stage !== undefined && title.trim() !== ''}
      error={error}
      onSubmit={save}
      onClose={onClose}
    >
      <Loaded
        read={list}
        isEmpty={({ items }) => !items?.length}
        empty={
          <Note>
            У тебе ще немає воронок. Створи у розділі <b>Воронки</b>.
          </Note>
        }
      >
        {() => (
          <>
            <FieldRow>
              <SelectField
                label="Воронка"
                options={optionsOf(pipelines)}
                value={String(pipeline?.id)}
                onChange={setPipelineChoice}
              />
              <SelectField
                label="Стадія"
                options={optionsOf(stages)}
                value={String(stage?.id)}
                onChange={setStageChoice}
              />
            </FieldRow>
            {board.error && !board.data && (
              <ReadProblem tone="negative" onRetry={board.mutate}>
                Не вдалося завантажити стадії.
              </ReadProblem>
            )}
            <TextField
              label="Назва картки"
              problem={title.trim() ? null : 'Введи назву картки'}
              value={title}
              onChange={setTypedTitle}
            />
            <Note>
              Картка буде прив'язана до цього замовлення (#{number})
              {order.amount_total ? ` із сумою ${dealSum(order.amount_total)}` : ''}
              {client && ` і клієнтом ${client}`}.
            </Note>
          </>
        )}
      </Loaded>
    </FormDialog>
  )
}
