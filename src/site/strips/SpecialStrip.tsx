import { ArrowRight } from 'lucide-react'
import { Mascot } from '../frame/primitives'
import {
  DemoStrip,
  StripAvatar,
  StripBubble,
  StripButton,
  StripDim,
  StripLabel,
  StripLine,
  StripLogo,
  StripNum,
  StripPill,
  StripRow,
  StripSpacer,
  StripSpark,
  StripTitle,
} from './blocks'

const REFUSED_PARCELS = [3, 6]

/** In the order of `SPECIAL_FEATURES`. */
const SPECIAL_STRIPS = [
  () => (
    <DemoStrip>
      <StripLine>
        <StripLogo name="telegram" />
        <StripTitle>
          <b>Ваш Telegram</b>
        </StripTitle>
        <StripPill>особистий</StripPill>
        <StripSpacer />
        <StripDim>без Premium</StripDim>
      </StripLine>
      <StripBubble side="in">Коли відправите посилку?</StripBubble>
      <StripBubble side="out">Сьогодні, номер накладної надішлю</StripBubble>
    </DemoStrip>
  ),
  () => (
    <DemoStrip gap={7}>
      <StripRow look="tall">
        <StripAvatar>ДП</StripAvatar>
        <StripNum>+380 50 ••• •• 42</StripNum>
        <StripSpacer />
        <StripPill>Відмов 2 з 7</StripPill>
      </StripRow>
      <StripLine>
        {[1, 2, 3, 4, 5, 6, 7].map((parcel) => (
          <i key={parcel} className={REFUSED_PARCELS.includes(parcel) ? 'kx-st-dot' : 'kx-st-dot on'} />
        ))}
        <StripSpacer />
        <StripDim>по всіх ФОПах і майданчиках</StripDim>
      </StripLine>
    </DemoStrip>
  ),
  () => (
    <DemoStrip gap={6}>
      <StripBubble side="in">Вибачте, скасуйте замовлення</StripBubble>
      <StripLine>
        <StripSpark />
        <StripDim>ШІ: просить скасувати</StripDim>
        <ArrowRight size={11} />
        <StripPill acc>Скасовано</StripPill>
      </StripLine>
      <StripDim>за вашим правилом</StripDim>
    </DemoStrip>
  ),
  () => (
    <DemoStrip>
      <StripLine>
        <StripLogo name="prom" />
        <StripTitle>Один кабінет Prom</StripTitle>
        <StripSpacer />
        <StripDim>№1052</StripDim>
      </StripLine>
      <StripRow>
        <StripDim>ФОП Коваль</StripDim>
        <StripSpacer />
        <StripDim>—</StripDim>
      </StripRow>
      <StripRow look="chosen">
        <StripTitle>ФОП Мельник</StripTitle>
        <StripSpacer />
        <StripPill acc>ТТН</StripPill>
        <StripPill acc>чек</StripPill>
      </StripRow>
    </DemoStrip>
  ),
  () => (
    <DemoStrip>
      <StripLine>
        <StripLogo name="telegram" />
        <StripTitle>
          <b>Ціни конкурентів</b>
        </StripTitle>
        <StripSpacer />
        <StripDim>07:00</StripDim>
      </StripLine>
      <StripRow>
        <StripTitle>Термокухоль 450 мл</StripTitle>
        <StripSpacer />
        <StripDim>
          <s>899</s>
        </StripDim>
        <StripNum>869 ₴</StripNum>
      </StripRow>
      <StripRow>
        <StripDim>Новий продавець</StripDim>
        <StripNum>+1</StripNum>
        <StripSpacer />
        <StripDim>Закінчився</StripDim>
        <StripNum>1</StripNum>
      </StripRow>
    </DemoStrip>
  ),
  () => (
    <DemoStrip gap={6}>
      <StripLine>
        <Mascot frame="happy" size={22} />
        <StripLabel>Блимаш помітив</StripLabel>
      </StripLine>
      <StripRow look="tall">
        <StripTitle>3 замовлення без накладної</StripTitle>
        <StripSpacer />
        <StripButton>Показати</StripButton>
      </StripRow>
      <StripDim>Посилка у відділенні · 1</StripDim>
    </DemoStrip>
  ),
]

export const SpecialStrip = ({ index }: { index: number }) => SPECIAL_STRIPS[index]?.()
