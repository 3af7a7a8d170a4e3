import { formatChainIdToHex, type Hex } from '@nembra/primitives';
import { useCallback } from 'react';
import { englishText, type TextKey } from '~/locales/i18n';
import { AppLogger } from '~/util/logger';
import {
  COMPONENT_NAMES,
  MONEY_BUTTON_INTENTS,
  MONEY_BUTTON_TYPES,
  SCREEN_NAMES,
  useMoneyAnalytics,
} from '../analytics';
import { useStartDeposit } from '../deposit/useStartDeposit';
import {
  MoneyPostOnboardingRedirectType,
  redirectToOnboardingIfNeeded,
} from '../onboarding/redirectToOnboardingIfNeeded';

const FAILURE = '[Money Account] Failed to initiate deposit from Asset Overview CTA';

type Asset = { address?: string; chainId?: string; symbol?: string };

/** Handler of both money buttons on a token's page: starts a deposit that this token pays. */
export function useAssetOverviewDeposit({ address, chainId, symbol = '' }: Asset, hasBalance: boolean) {
  const { trackTokenButtonClicked } = useMoneyAnalytics({ screenName: SCREEN_NAMES.TOKEN_DETAILS });
  const startDeposit = useStartDeposit();
  return useCallback(
    async (source: string, labelKey: TextKey, localizedLabel: string): Promise<void> => {
      if (!address || !chainId || !localizedLabel) {
        AppLogger.error(new Error('Asset address, chain ID, or CTA label is not set'), FAILURE);
        return;
      }
      const preferredPaymentToken = { address: address as Hex, chainId: formatChainIdToHex(chainId) };
      const wasRedirected = redirectToOnboardingIfNeeded({
        postOnboardingRedirect: { type: MoneyPostOnboardingRedirectType.DEPOSIT, preferredPaymentToken },
      });
      const isFooter = source === 'footer';
      trackTokenButtonClicked({
        button_type: MONEY_BUTTON_TYPES.TEXT,
        button_intent: wasRedirected ? MONEY_BUTTON_INTENTS.GO_TO_MONEY_ONBOARDING : MONEY_BUTTON_INTENTS.ADD_MONEY,
        component_name: isFooter
          ? COMPONENT_NAMES.MONEY_ASSET_OVERVIEW_FOOTER_CTA
          : COMPONENT_NAMES.MONEY_ASSET_OVERVIEW_BALANCE_CTA,
        redirect_target: wasRedirected ? SCREEN_NAMES.MONEY_ONBOARDING : SCREEN_NAMES.MONEY_DEPOSIT,
        token_symbol: symbol,
        token_position_in_list: 1,
        token_chain_id: chainId,
        tokens_in_list: 1,
        token_has_balance: hasBalance,
        ...(isFooter ? { label_en: englishText(labelKey), label_localized: localizedLabel } : { label_key: labelKey }),
      });
      if (!wasRedirected) await startDeposit({ preferredPaymentToken }, FAILURE);
    },
    [address, chainId, symbol, hasBalance, startDeposit, trackTokenButtonClicked],
  );
}
