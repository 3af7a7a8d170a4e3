export { toPhraseText } from '~/util/mnemonic';
export * from './FactList';
export * from './input/SrpInputGrid';
export * from './input/validateSeedPhrase';
export * from './ScreenshotDeterrent';
export * from './SeedPhraseConcealer';
export * from './SeedPhraseDisplay';
export * from './SeedphraseModal';
