import { ArrowRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { DemoStrip, StripDim, StripLogo, StripNum, StripPill, StripRow, StripSpacer, StripTitle } from './blocks'

const SEGMENT_STRIPS: Record<string, () => ReactNode> = {
  'prom-rozetka': () => (
    <DemoStrip gap={6}>
      <StripRow>
        <StripLogo name="prom" />
        <StripTitle>Prom</StripTitle>
        <StripSpacer />
        <StripNum>24</StripNum>
      </StripRow>
      <StripRow>
        <StripLogo name="rozetka" />
        <StripTitle>Rozetka</StripTitle>
        <StripSpacer />
        <StripNum>17</StripNum>
      </StripRow>
      <StripDim>одним списком</StripDim>
    </DemoStrip>
  ),
  'kilka-fop': () => (
    <DemoStrip gap={6}>
      <StripRow>
        <StripTitle>ФОП Коваль</StripTitle>
        <StripSpacer />
        <StripPill>чек</StripPill>
      </StripRow>
      <StripRow>
        <StripTitle>ФОП Мельник</StripTitle>
        <StripSpacer />
        <StripPill acc>ТТН</StripPill>
      </StripRow>
      <StripDim>один кабінет</StripDim>
    </DemoStrip>
  ),
  vyrobnyk: () => (
    <DemoStrip gap={6}>
      <StripRow>
        <StripTitle>Віск</StripTitle>
        <StripSpacer />
        <StripNum>180 г</StripNum>
      </StripRow>
      <StripRow>
        <StripTitle>Склянка</StripTitle>
        <StripSpacer />
        <StripNum>1 шт</StripNum>
      </StripRow>
      <StripRow>
        <StripDim>Собівартість</StripDim>
        <StripSpacer />
        <StripNum acc>128 ₴</StripNum>
      </StripRow>
    </DemoStrip>
  ),
  dropshyping: () => (
    <DemoStrip gap={6}>
      <StripDim>Прайс постачальника</StripDim>
      <StripRow>
        <StripNum>500</StripNum>
        <ArrowRight size={11} />
        <StripNum>650</StripNum>
        <StripSpacer />
        <StripPill acc>+30%</StripPill>
      </StripRow>
      <StripDim>оновлюється сам</StripDim>
    </DemoStrip>
  ),
  'svij-sajt': () => (
    <DemoStrip gap={6}>
      <StripRow>
        <StripLogo name="woocommerce" ext="webp" />
        <StripTitle>Сайт</StripTitle>
        <StripSpacer />
        <StripNum>9</StripNum>
      </StripRow>
      <StripRow>
        <StripLogo name="prom" />
        <StripTitle>Prom</StripTitle>
        <StripSpacer />
        <StripNum>24</StripNum>
      </StripRow>
      <StripDim>один склад</StripDim>
    </DemoStrip>
  ),
}

export const SegmentStrip = ({ slug }: { slug: string }) => SEGMENT_STRIPS[slug]?.()
