/*
 * Draws small invented scenes of the product at work, one for each module slug, out of the shared
 * blocks. ModuleStrip looks up the slug and calls the function it finds. The data is written in
 * place: no state, request or click handler is involved, and buttons and switches are just
 * pictures. Some details run through several scenes, such as order №1052 and the 450 ml mug, so a
 * change to one has to be carried to the others, those in RoleStrip.tsx included.
 */
import { ArrowDown, ArrowRight, RefreshCw } from 'lucide-react'
import type { ReactNode } from 'react'
import {
  DemoStrip,
  StripAiPill,
  StripAvatar,
  StripBar,
  StripBubble,
  StripButton,
  StripCheck,
  StripColumn,
  StripDim,
  StripDone,
  StripLabel,
  StripLine,
  StripLogo,
  StripNum,
  StripPhoto,
  StripPill,
  StripRow,
  StripSpacer,
  StripText,
  StripTile,
  StripTitle,
} from './blocks'

/**
 * Holds functions and not ready elements, so a lookup builds the one scene asked for. The keys are
 * the slugs that callers pass: renaming a slug elsewhere without its key here makes the strip
 * vanish with no type error, since the key type is any string.
 */
const MODULE_STRIPS: Record<string, () => ReactNode> = {
  // Three orders at three stages, with acc picking out the new one. The first, 1 249 ₴ from Олена
  // К., is the order that the shipping and money scenes go on with, so its sum and buyer must
  // match theirs.
  zamovlennya: () => (
    <DemoStrip>
      <StripRow>
        <StripLogo name="prom" />
        <StripTitle>Олена К.</StripTitle>
        <StripSpacer />
        <StripNum>1 249 ₴</StripNum>
        <StripPill acc>Нове</StripPill>
      </StripRow>
      <StripRow>
        <StripLogo name="rozetka" />
        <StripTitle>Андрій М.</StripTitle>
        <StripSpacer />
        <StripNum>849 ₴</StripNum>
        <StripPill>Прийнято</StripPill>
      </StripRow>
      <StripRow>
        <StripLogo name="epicentr" ext="webp" />
        <StripTitle>Ірина С.</StripTitle>
        <StripSpacer />
        <StripNum>2 180 ₴</StripNum>
        <StripPill>Відправлено</StripPill>
      </StripRow>
    </DemoStrip>
  ),
  // Read from top to bottom: the order with its button, an arrow, then the waybill that results.
  // The waybill number is the same as in the first scene of RoleStrip.tsx.
  vidpravka: () => (
    <DemoStrip gap={6}>
      <StripRow look="tall">
        <StripTitle>Замовлення №1052</StripTitle>
        <StripDim>Олена К.</StripDim>
        <StripSpacer />
        <StripButton>Виписати ТТН</StripButton>
      </StripRow>
      <StripLine>
        <span />
        <ArrowDown size={11} />
        <StripDim>номер сам іде на Prom і покупцю</StripDim>
      </StripLine>
      <StripRow>
        <StripLogo name="nova-poshta" />
        <StripNum>20 4512 3456 7890</StripNum>
        <StripSpacer />
        <StripCheck />
      </StripRow>
    </DemoStrip>
  ),
  // The stock and the three marketplaces all show 11, which is the point of the scene: one sale
  // lowers the number everywhere. The four are typed separately, so change them together.
  sklad: () => (
    <DemoStrip gap={7}>
      <StripRow>
        <StripPhoto size={14} />
        <StripTitle>Термокухоль 450 мл</StripTitle>
        <StripSpacer />
        <StripDim>склад</StripDim>
        <StripNum>11 шт</StripNum>
      </StripRow>
      <StripLine>
        <StripRow>
          <StripLogo name="prom" />
          <StripSpacer />
          <StripNum>11</StripNum>
        </StripRow>
        <StripRow>
          <StripLogo name="rozetka" />
          <StripSpacer />
          <StripNum>11</StripNum>
        </StripRow>
        <StripRow>
          <StripLogo name="epicentr" ext="webp" />
          <StripSpacer />
          <StripNum>11</StripNum>
        </StripRow>
      </StripLine>
      <StripLine>
        <RefreshCw className="kx-st-ck" size={11} />
        <StripDim>Продали на Розетці — залишок зменшився всюди</StripDim>
      </StripLine>
    </DemoStrip>
  ),
  // The payment and the order row tell of one match: 1 249 ₴ came in for №1052, so that order is
  // marked paid. The receipt is a plain div because it adds a class of its own to that of a tile.
  groshi: () => (
    <DemoStrip>
      <StripLine>
        <StripColumn>
          <StripRow>
            <StripLogo name="monobank" ext="png" />
            <StripDim>Оплата замовлення №1052</StripDim>
            <StripSpacer />
            <StripNum>1 249 ₴</StripNum>
          </StripRow>
          <StripRow>
            <StripTitle>№1052</StripTitle>
            <StripSpacer />
            <StripDone>Оплачено</StripDone>
          </StripRow>
          <StripDim>Звірено автоматично</StripDim>
        </StripColumn>
        <div className="kx-st-tile kx-st-receipt">
          <StripLabel>Чек</StripLabel>
          <StripText widths={[90, 70, 80]} />
          <StripCheck />
        </div>
      </StripLine>
    </DemoStrip>
  ),
  // The buyer's message shares a line with the logo of the channel it came through. The reply
  // stands outside a StripLine, directly in the strip, and the last line marks it as an AI draft
  // for a person to check and send.
  chaty: () => (
    <DemoStrip>
      <StripLine>
        <StripLogo name="telegram" />
        <StripBubble side="in">Добрий день! Є в наявності?</StripBubble>
      </StripLine>
      <StripBubble side="out">Так, відправимо сьогодні</StripBubble>
      <StripLine>
        <StripSpacer />
        <StripAiPill>ШІ-чернетка</StripAiPill>
        <StripDim>перевірте й надішліть</StripDim>
      </StripLine>
    </DemoStrip>
  ),
  // The share of parcels collected is given twice, as the bar's percent and as the text beside it,
  // and nothing ties the two together: both must say 92.
  pokuptsi: () => (
    <DemoStrip gap={6}>
      <StripRow look="tall">
        <StripAvatar>ОК</StripAvatar>
        <StripTitle>Олена Коваль</StripTitle>
        <StripSpacer />
        <StripDim>+380 67 ••• •• 18</StripDim>
      </StripRow>
      <StripLine>
        <StripDim>Викуп</StripDim>
        <StripBar percent={92} />
        <StripNum>92%</StripNum>
      </StripLine>
      <StripLine>
        <StripLogo name="rozetka" />
        <StripDim>Рейтинг Розетки</StripDim>
        <StripSpacer />
        <StripPill acc>високий</StripPill>
      </StripLine>
    </DemoStrip>
  ),
  // The switches are bare elements whose state is just the class: "on" for the first two, absent
  // for the third. That third row also has plain text in place of a title, which sets the rule
  // that is off apart.
  avtomatyzatsiyi: () => (
    <DemoStrip>
      <StripRow>
        <StripTitle>Накладна після «Прийнято»</StripTitle>
        <StripSpacer />
        <i className="kx-st-tg on" />
      </StripRow>
      <StripRow>
        <StripTitle>Номер накладної покупцю</StripTitle>
        <StripSpacer />
        <i className="kx-st-tg on" />
      </StripRow>
      <StripRow>
        Нагадати забрати посилку
        <StripSpacer />
        <i className="kx-st-tg" />
      </StripRow>
    </DemoStrip>
  ),
  // Profit is 22% of revenue here, 40 550 of 184 300, in step with the 22 out of 100 in the
  // finansy scene. The bars are percentages of the chart's height and serve as their own keys, so
  // no two may be equal.
  analityka: () => (
    <DemoStrip>
      <div className="kx-st-flat kx-st-figures">
        <StripColumn>
          <StripLabel>Виручка</StripLabel>
          <StripNum>184 300 ₴</StripNum>
          <StripLabel>Прибуток</StripLabel>
          <StripNum acc>40 550 ₴</StripNum>
        </StripColumn>
        <div className="kx-st-chart">
          {[38, 52, 44, 61, 57, 72, 86].map((height) => (
            <i key={height} style={{ height: `${height}%` }} />
          ))}
        </div>
      </div>
    </DemoStrip>
  ),
  // The widths are shares of 100 ₴ of revenue and fill the bar exactly: 52 + 10 + 4 + 12 + 22 =
  // 100. Changing one means changing another, and the captions below, which repeat the numbers by
  // hand. As they are keys too, they must differ.
  finansy: () => (
    <DemoStrip gap={7}>
      <StripLine>
        <StripLabel>Куди йдуть гроші</StripLabel>
        <StripSpacer />
        <StripDim>з 100 ₴ виручки</StripDim>
      </StripLine>
      <div className="kx-st-shares">
        {[52, 10, 4, 12, 22].map((share) => (
          <i key={share} style={{ width: `${share}%` }} />
        ))}
      </div>
      <StripLine>
        <StripDim>Товар 52</StripDim>
        <StripDim>Комісії 10</StripDim>
        <StripDim>Витрати 12</StripDim>
        <StripSpacer />
        <StripNum acc>Прибуток 22</StripNum>
      </StripLine>
    </DemoStrip>
  ),
  'kartky-shi': () => (
    <DemoStrip>
      <StripLine>
        <StripPhoto size={56} isOwn />
        <ArrowRight size={13} />
        <StripTile>
          <StripLine>
            <StripTitle>
              <b>Термокухоль 450 мл</b>
            </StripTitle>
            <StripSpacer />
            <StripAiPill>ШІ</StripAiPill>
          </StripLine>
          <StripText widths={[95, 75]} />
          <StripLine>
            <StripLogo name="prom" />
            <StripDim>Опублікувати</StripDim>
          </StripLine>
        </StripTile>
      </StripLine>
    </DemoStrip>
  ),
  // The order of a counter sale: a scanned code, the item it found, then the button that takes
  // payment and sells. The mug costs 849 ₴ here as in RoleStrip.tsx.
  kasa: () => (
    <DemoStrip gap={6}>
      <StripRow>
        <i className="kx-st-code" />
        <StripNum>2000000010526</StripNum>
        <StripSpacer />
        <StripCheck />
      </StripRow>
      <StripRow>
        <StripTitle>Термокухоль 450 мл × 1</StripTitle>
        <StripSpacer />
        <StripNum>849 ₴</StripNum>
      </StripRow>
      <StripLine>
        <StripSpacer />
        <StripDim>Склад, Prom і Розетка</StripDim>
        <StripButton>Оплачено — продати</StripButton>
      </StripLine>
    </DemoStrip>
  ),
  // The unit cost is typed, not summed, and has to equal its four parts: 46 + 28 + 19 + 35 = 128
  // ₴. Labour counts as a part beside the materials.
  vyrobnytstvo: () => (
    <DemoStrip>
      <StripLine>
        <StripTitle>
          <b>Свічка соєва 200 мл</b>
        </StripTitle>
        <StripSpacer />
        <StripLabel>рецепт</StripLabel>
      </StripLine>
      <div className="kx-st-pairs">
        <StripRow look="low">
          <StripDim>Віск</StripDim>
          <StripSpacer />
          <StripNum>46 ₴</StripNum>
        </StripRow>
        <StripRow look="low">
          <StripDim>Склянка</StripDim>
          <StripSpacer />
          <StripNum>28 ₴</StripNum>
        </StripRow>
        <StripRow look="low">
          <StripDim>Аромаолія</StripDim>
          <StripSpacer />
          <StripNum>19 ₴</StripNum>
        </StripRow>
        <StripRow look="low">
          <StripDim>Робота</StripDim>
          <StripSpacer />
          <StripNum>35 ₴</StripNum>
        </StripRow>
      </div>
      <StripLine>
        <StripDim>Собівартість одиниці</StripDim>
        <StripSpacer />
        <StripNum acc>128 ₴</StripNum>
      </StripLine>
    </DemoStrip>
  ),
}

/**
 * An unknown slug calls nothing and gives undefined, so a module without a scene shows no strip
 * and raises no error.
 */
export const ModuleStrip = ({ slug }: { slug: string }) => MODULE_STRIPS[slug]?.()
