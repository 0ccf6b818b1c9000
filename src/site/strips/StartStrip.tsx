import {
  DemoStrip,
  StripBar,
  StripButton,
  StripCheck,
  StripDim,
  StripDone,
  StripLine,
  StripLogo,
  StripNum,
  StripPill,
  StripRow,
  StripSpacer,
  StripTitle,
} from './blocks'

const START_STRIPS = [
  () => (
    <DemoStrip gap={7}>
      <StripRow look="tall">
        <StripDim>olena@example.com</StripDim>
        <StripSpacer />
        <StripButton>Зареєструватись</StripButton>
      </StripRow>
      <StripLine>
        <StripDone>Акаунт створено</StripDone>
        <StripPill>далі — магазин</StripPill>
      </StripLine>
    </DemoStrip>
  ),
  () => (
    <DemoStrip gap={6}>
      <StripRow>
        <StripLogo name="prom" />
        <StripDim>Ключ</StripDim>
        <StripNum>••••7f3a</StripNum>
        <StripSpacer />
        <StripDone>Підключено</StripDone>
      </StripRow>
      <StripRow>
        <StripLogo name="rozetka" />
        <StripDim>Розетка</StripDim>
        <StripSpacer />
        <StripPill>далі</StripPill>
      </StripRow>
      <StripDim>Майстер покаже, де натиснути</StripDim>
    </DemoStrip>
  ),
  () => (
    <DemoStrip gap={6}>
      <StripRow>
        <StripTitle>Замовлення</StripTitle>
        <StripSpacer />
        <StripNum>128</StripNum>
        <StripCheck />
      </StripRow>
      <StripRow>
        <StripTitle>Товари</StripTitle>
        <StripBar percent={64} />
        <StripNum>412</StripNum>
      </StripRow>
      <StripDim>історія за рік — у фоні</StripDim>
    </DemoStrip>
  ),
]

export const StartStrip = ({ index }: { index: number }) => START_STRIPS[index]?.()
