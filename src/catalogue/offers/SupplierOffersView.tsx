import { Link2, SearchX, Upload } from 'lucide-react'
import { useState } from 'react'
import { errorText } from '@/core/api/failures'
import { namedFields } from '@/core/api/fieldRefusals'
import { useWrite } from '@/core/api/useWrite'
import { useDebounced } from '@/core/useDebounced'
import { Button } from '@/ui_kit/Button'
import { ChoiceChip } from '@/ui_kit/ChoiceChip'
import { EmptyState } from '@/ui_kit/EmptyState'
import { Loaded } from '@/ui_kit/Loaded'
import { Paging } from '@/ui_kit/Paging'
import { Toolbar } from '@/ui_kit/Screen'
import { SearchBox } from '@/ui_kit/SearchBox'
import { isFetching } from '../feeds/feedsData'
import type { Toast } from '../feeds/SuppliersToast'
import { PublishOffersDialog } from '../publish/PublishOffersDialog'
import { OFFER_FILTERS, type OfferId, PUBLISH_SELECTION_LIMIT, type SupplierFeedRecord } from '../supplierFeed'
import { OfferList } from './OfferList'
import { askBeforeTying, mayLink, notMineToSell, OFFERS_PER_PAGE } from './offerRules'
import { linkSuggestedOffers, type OfferQuery, readSuggested, useOffers } from './offersData'
import './offers.css'

export function SupplierOffersView({ feed, toast }: { feed: SupplierFeedRecord; toast: Toast }) {
  const [text, setText] = useState('')
  const [query, setQuery] = useState<OfferQuery>({ q: '', filter: 'all', page: 1 })
  const [chosen, setChosen] = useState<readonly OfferId[]>([])
  const [published, setPublished] = useState<readonly OfferId[] | null>(null)
  const offers = useOffers(feed, query)
  const { write, isBusy } = useWrite()

  function narrow(change: Partial<OfferQuery>) {
    setQuery({ ...query, ...change, page: 1 })
    setChosen([])
  }
  const settled = useDebounced(text, 300)
  if (settled !== query.q) narrow({ q: settled })

  function handleChoose(ids: readonly OfferId[]) {
    if (ids.length <= PUBLISH_SELECTION_LIMIT) setChosen(ids)
    else toast({ ok: false, msg: `За раз — до ${PUBLISH_SELECTION_LIMIT} товарів` })
  }
  async function linkSuggested() {
    try {
      const tying = await askBeforeTying(await readSuggested(feed.id), feed)
      if (!tying) return
      const { linked } = await linkSuggestedOffers(feed.id, tying)
      toast({ ok: true, msg: `Звʼязано ${linked} товарів за артикулом` })
    } catch (problem) {
      toast({ ok: false, msg: errorText(problem, namedFields) })
    }
  }

  const here = offers.data?.items.filter(({ offer_id }) => chosen.includes(offer_id)).length ?? 0
  const suggested = offers.data?.suggested ?? 0
  return (
    <>
      <Toolbar>
        <SearchBox placeholder="Пошук: назва або артикул" value={text} onChange={setText} />
        {suggested > 0 && mayLink(feed) && (
          <Button
            icon={Link2}
            className="offer-accent"
            title="Звʼязати з вашими товарами, у яких такий самий артикул або штрихкод"
            disabled={isBusy}
            onClick={() => write(linkSuggested)}
          >
            Звʼязати збіги ({suggested})
          </Button>
        )}
      </Toolbar>
      <div className="kx-hscroll-fade offer-filters">
        {OFFER_FILTERS.map(([filter, label]) => (
          <ChoiceChip key={filter} isOn={filter === query.filter} onClick={() => narrow({ filter })}>
            {label}
          </ChoiceChip>
        ))}
      </div>
      <Loaded
        read={offers}
        isEmpty={({ total }) => total === 0}
        empty={
          isFetching(feed) ? (
            'Завантажуємо прайс…'
          ) : (
            <EmptyState icon={SearchX} title="Нічого не знайдено">
              {query.q && query.filter !== 'all' && (
                <Button onClick={() => narrow({ filter: 'all' })}>Шукати серед усіх</Button>
              )}
            </EmptyState>
          )
        }
      >
        {({ items, total }) => (
          <>
            <OfferList
              feed={feed}
              offers={items}
              isStale={offers.isStale}
              chosen={chosen}
              toast={toast}
              onChoose={handleChoose}
            />
            <Paging
              page={query.page}
              total={total}
              pageSize={OFFERS_PER_PAGE}
              place={(pages) => `${query.page} / ${pages} · ${total} товарів`}
              onPage={(page) => setQuery({ ...query, page })}
            />
          </>
        )}
      </Loaded>
      {chosen.length > 0 && (
        <div className="offer-bar">
          <b>
            Обрано {chosen.length}
            {here < chosen.length && ` · на цій сторінці ${here}`}
          </b>
          <Button kind="ghost" onClick={() => setChosen([])}>
            Скасувати
          </Button>
          <Button icon={Upload} kind="primary" onClick={() => setPublished(chosen)}>
            Опублікувати на Prom / Rozetka / Епіцентр
          </Button>
        </div>
      )}
      {published && (
        <PublishOffersDialog
          offers={{ feedId: feed.id, offerIds: published }}
          refusal={notMineToSell(feed)}
          toast={toast}
          onDone={() => setChosen([])}
          onClose={() => setPublished(null)}
        />
      )}
    </>
  )
}
