/*
 * Draws an invented scene for each assistant role, from the same blocks as the module strips and
 * likewise without state or handlers. The scenes sit in an array and RoleStrip picks one by
 * position, so the order of the array is the only link between a role and its picture. They share
 * their details with one another and with ModuleStrip.tsx: the mug at 849 ₴, order №1052 and the
 * waybill number. The last scene takes the mug from 12 to 11, the stock that the sklad scene
 * shows.
 */
import {
  DemoStrip,
  StripAiPill,
  StripAvatar,
  StripBubble,
  StripButton,
  StripCheck,
  StripColumn,
  StripDim,
  StripDone,
  StripLine,
  StripLogo,
  StripNum,
  StripPhoto,
  StripPill,
  StripRow,
  StripSpacer,
  StripSpark,
  StripText,
  StripTitle,
} from './blocks'

/**
 * A decorative pattern on a grid of 5 by 5 cells, too small to be a code that scans. Each piece is
 * a rectangle one cell high: 'M3 0h2v1H3z' starts at column 3 of row 0 and fills columns 3 and 4.
 * At 54 pixels for 5 units, a cell is 10.8 pixels wide.
 */
const QR_CELLS =
  'M0 0h2v1H0zM3 0h2v1H3zM0 1h1v1H0zM2 1h1v1H2zM4 1h1v1H4zM1 2h2v1H1zM0 3h1v1H0zM3 3h2v1H3zM0 4h2v1H0zM3 4h2v1H3z'

/** In the order of `ASSISTANT_ROLES`. */
const ROLE_STRIPS = [
  () => (
    <DemoStrip>
      <StripRow>
        <StripLogo name="prom" />
        <StripTitle>Нове · Олена К.</StripTitle>
        <StripSpacer />
        <StripNum>1 249 ₴</StripNum>
        <StripDone>Прийнято</StripDone>
      </StripRow>
      <StripRow>
        <StripLogo name="nova-poshta" />
        <StripNum>20 4512 3456 7890</StripNum>
        <StripSpacer />
        <StripDim>на Prom і покупцю</StripDim>
      </StripRow>
      <StripLine>
        <StripCheck />
        <StripDim>Забрав посилку — чек видано</StripDim>
      </StripLine>
    </DemoStrip>
  ),
  () => (
    <DemoStrip>
      <StripLine>
        <StripPhoto size={54} isOwn />
        <StripColumn>
          <StripLine>
            <StripSpark />
            <b>Опис українською</b>
          </StripLine>
          <StripText widths={[95, 80, 88]} />
          <StripLine>
            <StripPill>27 ключових слів</StripPill>
            <StripPill>14 характеристик</StripPill>
          </StripLine>
        </StripColumn>
      </StripLine>
    </DemoStrip>
  ),
  () => (
    <DemoStrip gap={6}>
      <StripRow>
        <StripPhoto size={14} />
        <StripTitle>Термокухоль 450 мл</StripTitle>
        <StripSpacer />
        <StripNum>849 ₴</StripNum>
      </StripRow>
      <StripRow>
        <StripLogo name="prom" />
        <StripDim>Prom</StripDim>
        <StripSpacer />
        <StripDone>Опубліковано</StripDone>
      </StripRow>
      <StripRow>
        <StripLogo name="rozetka" />
        <StripDim>Категорія: Термокухлі</StripDim>
        <StripSpacer />
        <StripPill>підібрано</StripPill>
      </StripRow>
    </DemoStrip>
  ),
  () => (
    <DemoStrip>
      <StripLine>
        <StripLogo name="rozetka" />
        <StripBubble side="in">Коли буде відправка?</StripBubble>
      </StripLine>
      <StripBubble side="out">Сьогодні, накладну надішлемо</StripBubble>
      <StripLine>
        <StripAiPill>ШІ-чернетка</StripAiPill>
        <StripSpacer />
        <StripButton>Надіслати</StripButton>
      </StripLine>
    </DemoStrip>
  ),
  () => (
    <DemoStrip gap={6}>
      <StripRow look="tall">
        <StripAvatar>ТД</StripAvatar>
        <StripTitle>Теплий дім</StripTitle>
        <StripSpacer />
        <StripDim>
          <s>830</s>
        </StripDim>
        <StripNum>930 ₴</StripNum>
        <StripPill acc>+12%</StripPill>
      </StripRow>
      <StripDim>У вас 849 ₴ — є куди підняти</StripDim>
      <StripRow>
        <StripTitle>Термос 1 л</StripTitle>
        <StripSpacer />
        <StripDim>на 2 дні</StripDim>
        <StripPill>докупити 45 шт</StripPill>
      </StripRow>
    </DemoStrip>
  ),
  () => (
    <DemoStrip>
      <StripLine>
        <StripColumn>
          <StripRow>
            <StripTitle>Термокухоль 450 мл</StripTitle>
            <StripSpacer />
            <StripNum>12 → 11</StripNum>
          </StripRow>
          <StripRow>
            <StripTitle>№1052</StripTitle>
            <StripDim>за QR</StripDim>
            <StripSpacer />
            <StripDone>Оплачено</StripDone>
          </StripRow>
          <StripDim>на ваш ФОП, без комісії</StripDim>
        </StripColumn>
        <svg className="kx-st-qr" width="54" height="54" viewBox="0 0 5 5" aria-hidden="true">
          <path d={QR_CELLS} />
        </svg>
      </StripLine>
    </DemoStrip>
  ),
]

/**
 * Valid positions are 0 to 5; any other number gives undefined and shows nothing. Inserting or
 * moving a scene shifts those after it, and roles would then get the wrong picture with no error,
 * so reorder both lists together.
 */
export const RoleStrip = ({ index }: { index: number }) => ROLE_STRIPS[index]?.()
