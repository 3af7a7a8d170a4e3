import type { Page } from 'playwright-core';
import { WalletHomeOnboardingStepsSelectors } from '~/components/UI/FirstSteps/testIds';
import { CarouselTestIds } from '~/components/UI/HomeBanners/testIds';
import {
  BALANCE_EMPTY_STATE_TEST_ID,
  HomepageActionButtonsGridTestIds,
  HomepageBalanceBreakdownTestIds,
  homepageSectionTitleTestId,
} from '~/components/UI/Homepage/testIds';
import { NETWORK_CONNECTION_BANNER_TEST_ID } from '~/components/UI/Networks/testIds';
import { getAssetTestId, WalletViewSelectorsIDs } from '~/components/UI/Tokens/testIds';
import { strings } from '~/locales/i18n';

export function homeScreen(page: Page) {
  const screen = page.getByTestId(WalletViewSelectorsIDs.WALLET_CONTAINER);
  return {
    total: screen.getByTestId(HomepageBalanceBreakdownTestIds.HERO_CONTENT),
    /** The networks that the total covers, when it leaves others out. */
    scope: screen.getByTestId(HomepageBalanceBreakdownTestIds.HERO_SCOPE),
    /** Why the total may be wrong. */
    caveat: screen.getByTestId(HomepageBalanceBreakdownTestIds.HERO_CAVEAT),
    /** Names a network that does not answer. */
    networkTrouble: screen.getByTestId(NETWORK_CONNECTION_BANNER_TEST_ID),
    /** Shown for an empty wallet. A new wallet shows its first steps instead. */
    emptyState: screen
      .getByTestId(BALANCE_EMPTY_STATE_TEST_ID)
      .or(screen.getByTestId(WalletHomeOnboardingStepsSelectors.CONTAINER)),
    /** The first row with this symbol, which has the highest value. */
    row: (symbol: string) => screen.getByTestId(getAssetTestId(symbol)).first(),
    press: (button: keyof typeof HomepageActionButtonsGridTestIds) =>
      screen.getByTestId(HomepageActionButtonsGridTestIds[button]).click(),
    /** Call it on another tab. */
    open: () => page.getByRole('tab', { name: strings('bottom_nav.home') }).click(),
    /** The progress of a new wallet's first steps. */
    step: screen.getByTestId(WalletHomeOnboardingStepsSelectors.PROGRESS_LABEL),
    skipStep: () => screen.getByTestId(WalletHomeOnboardingStepsSelectors.SKIP_BUTTON).click(),
    slide: (id: string) => screen.getByTestId(CarouselTestIds.SLIDE(id)),
    dismissSlide: (id: string) => screen.getByTestId(CarouselTestIds.DISMISS(id)).click(),
    openScanner: () => screen.getByRole('button', { name: strings('wallet.scan') }).click(),
    openAccounts: () => screen.getByTestId(WalletViewSelectorsIDs.ACCOUNT_PICKER).click(),
    openAllTokens: () => screen.getByTestId(homepageSectionTitleTestId('tokens')).click(),
  };
}
