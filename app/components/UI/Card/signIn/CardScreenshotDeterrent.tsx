import { ScreenshotDeterrent } from '~/components/UI/RecoveryPhrase';

/** Forbids screenshots while something of the card is in sight that only its owner may see. */
export const CardScreenshotDeterrent = () => <ScreenshotDeterrent />;
