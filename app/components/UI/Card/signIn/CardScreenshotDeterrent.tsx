import { ScreenshotDeterrent } from '~/components/UI/RecoveryPhrase';

/** Blocks screenshots while private data of the card are visible. */
export const CardScreenshotDeterrent = () => <ScreenshotDeterrent />;
