import { plainText } from '@/core/search'

/** One spelling for what phones and two languages write in several: «відправляйте», «видправляйте», "вiдправляите". */
const folded = (text: string) =>
  plainText(text)
    .replace(/[іїый]/g, 'и')
    .replace(/[єэё]/g, 'е')
    .replace(/[ь'ʼ’`]/g, '')
    .replace(/,? *(буд ?ласка|пожалуиста),?/g, ' ')
    .replace(/(?<!\p{L})не(?=скас|видпр|видмин|отпр|отмен|надс|треба|потриб|акту|хочу|нужн|надо)/gu, 'не ')

/** What a word does to the wish, as one letter. The first that fits counts, and any other word is "x". */
const MEANINGS: readonly (readonly [letter: string, word: RegExp])[] = [
  // Courtesy, and what else changes nothing.
  ['', /^(добр|ден$|дня$|вечир$|вечора$|здраст|здравст|прошу|дяку|спасиб|вибач|пробач|извин|перепрош)/],
  ['', /^(помилил|ошибл|с[ео]годн|завтра|звисно|конечно|домов)/],
  ['', /^(я|ми|ви|мо[еюи]|мени|мне|це|цеи|ето|иого|ии|все|в|ж|же|таки|та|ну|ои|ни|нет|так|да|ок|тоди|як)$/],
  // The order; "already".
  ['o', /^(замовлен|замови[лв]|заказ|товар|посилк|вже$|уже$|билше$|болше$)/],
  // Not; nothing; needed, wanted; can.
  ['n', /^не$/],
  ['z', /^нич[ое]го$/],
  ['w', /^(треба|потрибн|надо|нужн|варто|хочу|хотил|хотел|буду|проси)/],
  ['m', /^(зможу|смогу|можна|можно|можете)$/],
  // Cancel: told or asked of one that has happened; to do so; do so; have changed one's mind; delete.
  ['x', /^(скас|видмин|отмен|анн?ул).*(ли|ся|с|ован.*|ено?)$/],
  ['c', /^(скас|видмин(?!н)|отмен(?!н)|анн?ул).*[аяи]ти?$/],
  ['C', /^(скас|видмин(?!н)|отмен(?!н)|анн?ул|видмов(а$|л?я?юс|итис)|отказ(иваюс|атся)|притримаи|затримаи|придерж)/],
  ['P', /^передума[лв]/],
  ['D', /^(зним|видал|удал)ит[еи]?$/],
  // Send; collect, buy; it is wanted; take, which may be said of other things as well.
  ['S', /^(вид|от)пр.*([лая]и?т[еи]|яи|вте|лят|вит|вити)$/],
  ['S', /^(над|при|ви|вид)сила(и|ит[еи]|т|ти)$|^(нади|при|ви)?шлит[еи]?$|^(оформл|приима)[юя]?ите$/],
  ['S', /^(заберу|забрати?|забирати?|викупити?|купувати|покупат|замовля(ти|в|ла)|заказива(т|л|ла))$/],
  ['S', /^(акту|пидтверджую|подтверждаю|сили$)/],
  ['B', /^(беру|в[ио]зму|брати?)$/],
  // What else is sent to a buyer.
  ['t', /^(чек|смс|sms|повидомл|реклам|розсилк)/],
  // Give back; money.
  ['R', /^(по)?верн(ит|ите|ут|ути|ете|ення)$|^возврат$/],
  ['M', /^(грош|кошт[ие]?в?|денг|средств|(перед|пред)?оплат|аванс)/],
  // By mistake; found, bought; cheaper, elsewhere.
  ['E', /^(помилков|випадков|случаин|ошибочн|ошибке)/],
  ['F', /^(знаиш|наш[ле]|купи|придба)/],
  ['I', /^(деше|иншому|другом)/],
]
const meaningOf = (word: string) => MEANINGS.find(([, test]) => test.test(word))?.[0] ?? 'x'

/** In the order in which they are asked, of one part of a sentence. */
const WISHES: readonly (readonly [wish: 'cancel' | 'send', part: RegExp])[] = [
  ['cancel', /R.*M|M.*R/],
  ['send', /nw?[oz]*[cC]|co*nw$|P[cC]/],
  ['cancel', /[cCP]|Do|E(?!n).*o|o.*E(?!n)|F.*I|I.*F/],
  ['cancel', /nw?[oz]*S(?!o*t)|nmo*S|nw?Bo*$|So*nw$|^o+nw$|^nwo+$/],
  ['send', /^[om]*[SB]o*$/],
]
/** «Якщо не підійде, повернете гроші?» is no wish about sending it. */
const ONCE_SEEN = /(якщо|если|раптом|вдруг).*(пидии|пидход|подоид|сподоб|понрав)|огля|подивит|посмотрет/

/** What a buyer's message wants of his order, by the last thing that it says of that; nothing when it says none. */
export const wishOf = (message: string): 'cancel' | 'send' | undefined =>
  folded(message)
    .split(/[.!?\n]+/)
    .filter((sentence) => !ONCE_SEEN.test(sentence))
    .flatMap((sentence) => sentence.split(/[,;:()–—]| - | але | но | а /))
    .map((part) => (part.match(/\p{L}+|\d+/gu) ?? []).map(meaningOf).join(''))
    .flatMap((part) => WISHES.find(([, test]) => test.test(part))?.[0] ?? [])
    .at(-1)
