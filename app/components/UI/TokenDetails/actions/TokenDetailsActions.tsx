import { MainActionButton, Skeleton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectConversionRateByChainId, selectUSDConversionRateByChainId } from '~/selectors/currencyRateController';
import type { RootState } from '~/store/types';
import { convertFiatToUsd } from '~/util/swaps';
import { openTable } from '~/util/tables';
import type { TokenButton, TokenPage } from '../tables';
import { TokenOverviewSelectorsIDs } from '../testIds';
import { useStickyFooterTracking } from '../trade/useStickyFooterTracking';
import { useReceiveButton, useSendButton } from './useTokenActions';

const table = openTable('tokenPage', 'buttons', { send: () => useSendButton, receive: () => useReceiveButton });

export type FooterButton = TokenButton & { key: string };

/** The number of buttons that fit beside "More". */
const ROOM = 3;

/**
 * The token's buttons. Trades run through the page's guard. Buttons that do not fit in the footer are `hidden`: they go
 * into the "More" menu.
 */
export function useFooterButtons(page: TokenPage): { shown: FooterButton[]; hidden: FooterButton[] } {
  const trackPress = useStickyFooterTracking();
  const dollars = useBalanceInDollars(page);
  const { token, guardTokenAction } = page;
  const buttons = table.lines().flatMap(([key, readButton]): FooterButton[] => {
    const button = readButton(page);
    if (!button) return [];
    const { onPress, isTrade } = button;
    if (!onPress || !isTrade) return [{ key, ...button }];
    const trade = () => {
      trackPress({ ctaType: key, balanceFiatUsd: dollars, tokenAddress: token.address, chainId: token.chainId });
      guardTokenAction(onPress, key);
    };
    return [{ key, ...button, onPress: trade }];
  });
  return { shown: buttons.slice(0, ROOM), hidden: buttons.slice(ROOM) };
}

/**
 * The footer of a token's page. A button without a handler is disabled; the first enabled one is the primary button.
 */
export function TokenDetailsActions({
  page,
  offered,
  isChecking,
  onMore,
}: {
  page: TokenPage;
  offered: FooterButton[];
  /** Trade buttons are disabled until the token's security has been checked. */
  isChecking: boolean;
  onMore?: () => void;
}) {
  const tw = useTailwind();
  const main = offered.find(({ onPress }) => onPress);
  const more: TokenButton = {
    label: strings('asset_overview.more_button'),
    iconName: 'MoreHorizontal',
    onPress: onMore,
  };
  const buttons = [...offered, { key: 'more', ...more }];

  if (page.balance.status === 'loading') return <TokenDetailsActionsSkeleton keys={buttons.map(({ key }) => key)} />;
  return (
    <View style={tw('flex-row gap-2')}>
      {buttons.map(({ key, isTrade, ...button }) => (
        <MainActionButton
          key={key}
          {...button}
          isPrimary={key === main?.key}
          isDisabled={!button.onPress || (isTrade && isChecking)}
          testID={`${TokenOverviewSelectorsIDs.ACTION_BUTTON}${key}`}
        />
      ))}
    </View>
  );
}

function TokenDetailsActionsSkeleton({ keys }: { keys: string[] }) {
  const tw = useTailwind();
  return (
    <View style={tw('h-15 flex-row gap-2')}>
      {keys.map((key) => (
        <Skeleton key={key} height="100%" twClassName="flex-1 rounded-xl" />
      ))}
    </View>
  );
}

function useBalanceInDollars({ balance, market, token }: TokenPage): number | undefined {
  const rate = useSelector((state: RootState) => selectConversionRateByChainId(state, token.chainId));
  const dollarRate = useSelector((state: RootState) => selectUSDConversionRateByChainId(state, token.chainId));
  const worth = Number(balance.amount ?? 0) * (market.figures?.price ?? 0);
  return convertFiatToUsd(worth, rate, dollarRate);
}
