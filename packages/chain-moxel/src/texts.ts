/*
 * Looks up the texts shown to the user by name, in a language chosen at run time, and fills in
 * their values. The language is one variable shared by the whole module: `setLanguage` writes it,
 * and the functions made by `defineTexts` read it on each call. A function created before the
 * language is set therefore still follows a later change, but a text already returned does not.
 */
import { setFigureLocale } from '@nembra/primitives';
import { translations } from './translations';

/** The texts for the user. `{name}` is replaced. */
export const en = {
  amountRequired: 'Enter an amount.',
  amountInvalid: 'Enter an amount above zero.',
  tooManyDecimals: '{symbol} has at most {decimals} decimals.',
  insufficientBalance: 'You have {balance} {symbol} to send.',
  insufficientForFee: 'You need about {fee} {symbol} to pay the network fee.',
  tooSmall: 'The smallest amount that can be sent is {amount} {symbol}.',
  invalidAddress: 'This is not a {chain} address.',
  unavailable: 'The {chain} network does not answer. Try again in a moment.',
  unknownAsset: 'This token is not known on {chain}.',
  paymentChanged: 'Another payment from this account has just been sent. This one was not. Try again.',
  otherSite: 'By this text the site could sign in to another one in your name. Nothing was signed.',
  relatedSite: 'This signs you in at {site}.',
  locked: 'The wallet was locked. Nothing was signed.',
  tooMuch: 'This trade would take more than you agreed to. Nothing was signed.',
  falseAmount: 'This trade would bring you another amount than was shown. Nothing was signed. Try another quote.',
  feeTooHigh: 'The network fee would be far higher than was shown. Nothing was signed. Ask for a new quote.',
  couldTake: 'Could take at most',
  lendsSignature:
    'A program gets your signature. It could also take what no balance shows, such as deposits or collectibles.',
  changed: 'This transaction now does something else than it did when you were asked. Nothing was signed.',
  unreadable: 'Part of this trade could not be read. Nothing was signed.',
  send: 'You send',
  signTransaction: 'Sign a transaction',
  sendTransaction: 'Send a transaction',
  signMessage: 'Sign a message',
  from: 'From',
  to: 'To',
  youSend: 'You send',
  youReceive: 'You receive',
  unverified: 'Not verified',
  networkFee: 'Network fee',
  memo: 'Memo',
  network: 'Network',
  requestedBy: 'Requested by',
  remoteApp: 'An app outside this wallet says that this is its name. Make sure that you started this.',
  message: 'Message',
  messageTooLong: 'This message is too long to be shown whole. Nothing was signed.',
  notRead: 'Look closely',
  noChange: 'Nothing leaves this account, as far as could be read.',
  trustSite: 'Confirm only if you trust this site.',
};

let language = 'en';

export function setLanguage(locale: string): void {
  // Only the part before the first hyphen or underscore selects the texts: "pt-BR" and "pt_BR"
  // both give "pt". Letter case is kept, so it must match the keys of the translations.
  language = locale.split(/[-_]/)[0]!;
  setFigureLocale(locale);
}

/**
 * The names are checked at compile time, but nothing checks that `values` fits the places in the
 * text.
 */
type Say<Names extends string> = (name: Names, values?: Record<string, string | number>) => string;

/** Creates the function that returns a Moxel's texts by name, in the user's language. */
export function defineTexts<Names extends string>(
  en: Record<Names, string>,
  translations: Record<string, Record<Names, string>>,
): Say<Names> {
  return (name, values = {}) => {
    // The own-property check keeps a language such as "constructor" from matching an inherited
    // member. A language without a table falls back to `en`.
    const text = (Object.hasOwn(translations, language) ? translations[language]! : en)[name];
    // A place without a value stays as it is: with only `decimals: 6`, `tooManyDecimals` gives
    // "{symbol} has at most 6 decimals." Because a function supplies the replacement, a `$&`
    // inside a value is inserted literally.
    return text.replace(/\{(\w+)\}/g, (whole, key: string) => (Object.hasOwn(values, key) ? `${values[key]}` : whole));
  };
}

export const say = defineTexts(en, translations);
