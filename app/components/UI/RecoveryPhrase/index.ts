export { toPhraseText } from '~/util/mnemonic';
export { FactList } from './FactList';
export { ForgetWhenLeft } from './ForgetWhenLeft';
export { SECRET_FIELD, SrpInputGrid, type SrpInputGridProps } from './input/SrpInputGrid';
export { validateSeedPhrase } from './input/validateSeedPhrase';
export { ScreenshotDeterrent } from './ScreenshotDeterrent';
export { SeedPhraseConcealer } from './SeedPhraseConcealer';
export { SeedPhraseDisplay, type SeedPhraseDisplayProps } from './SeedPhraseDisplay';
export { createSeedphraseModalNavDetails, SeedphraseModal } from './SeedphraseModal';
