import { type BridgeToken, isSolanaChainId } from '@nembra/bridge-controller';
import { type CardFundingToken, isKnownCardToken } from '@nembra/card-controller';
import { type BottomSheetRef, Icon, type IconName, ListItem, TextColor } from '@nembra/design-system';
import { getHexEvmChainId } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { useSelector, useStore } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { openSwaps } from '~/components/UI/Bridge';
import { goToBuy, trackRampsButtonClick } from '~/components/UI/Ramp';
import { EngineHolder } from '~/core/Engine/holder';
import { ensureNetworkExists } from '~/core/Networks';
import { useTokensWithBalance } from '~/hooks/useTokensWithBalance';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { selectCardActiveProviderId, selectCardFeatureFlag } from '~/selectors/cardController';
import type { RootState } from '~/store/types';
import { getInternalAccountByAddress } from '~/util/address';
import { RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';
import { SwapBridgeNavigationLocation } from '~/util/swaps';
import { TraceName, trace } from '~/util/trace';
import { useIsSwapEnabledForPriorityToken } from '../hooks/useIsSwapEnabledForPriorityToken';
import { usePriorityToken } from '../hooks/usePriorityToken';
import { CardHomeSelectors as ids } from '../testIds';
import { ensureCardFundingTokensImported, getHighestFiatToken } from '../util/fundingTokens';

import { trackCardEvent } from '../util/trackCardButton';

type AddFundsOption = {
  icon: IconName;
  label: string;
  description: string;
  enabled: boolean;
  onPress(): void;
  testID: string;
};

/** Shows the ways to get more of the token that the card spends. */
export function AddFundsSheet() {
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet ref={sheet} title={strings('card.card_home.add_funds')} goBack={goBack}>
      <CardAddFundsOptions thenRun={(next) => sheet.current?.onCloseBottomSheet(next)} />
    </TitledSheet>
  );
}

/** `thenRun` closes the options and continues with the chosen one. */
function CardAddFundsOptions({ thenRun }: { thenRun(next: () => void): void }) {
  const store = useStore<RootState>();
  const providerId = useSelector(selectCardActiveProviderId);
  const token = usePriorityToken();
  const flag = useSelector(selectCardFeatureFlag);
  // A bought token is treated as trusted from then on, and the issuer's list alone is not enough for that.
  const isKnown = token !== undefined && isKnownCardToken(flag, token);
  const chainId = token && (getHexEvmChainId(token.caipChainId) ?? token.caipChainId);
  const holdings = useTokensWithBalance({ chainIds: chainId ? [chainId] : undefined });
  const canSwap = useIsSwapEnabledForPriorityToken(token?.walletAddress);

  const buy = () => {
    const assetId = isKnown ? getAssetId(token) : undefined;
    thenRun(() => {
      selectHolder(token);
      void goToBuy(assetId ? { assetId } : undefined, { surface: RAMPS_BUY_CUF_SURFACE.CARD });
    });
    trackCardEvent('CARD_ADD_FUNDS_DEPOSIT_CLICKED', providerId);
    void trackRampsButtonClick({ text: 'Fund with cash', location: 'CardHome', chainId });
    trace({ name: TraceName.LoadDepositExperience });
  };
  const swap = () => {
    if (!token || !chainId || token.decimals === undefined) return;
    const { address, symbol, name, decimals } = token;
    const destToken: BridgeToken = { address, chainId, symbol, name, decimals };
    const sourceToken = getHighestFiatToken(holdings, address);
    thenRun(async () => {
      const hasSwitched = selectHolder(token);
      await ensureCardFundingTokensImported([token], ensureNetworkExists);
      const { navigation } = NavigationHolder;
      if (!navigation) return;
      openSwaps(navigation.navigate, store.getState(), {
        location: SwapBridgeNavigationLocation.MainView,
        sourcePage: 'CardHome',
        // The token to sell was chosen from what the account of before holds.
        sourceToken: hasSwitched ? undefined : sourceToken,
        destToken,
      });
    });
  };

  const options: AddFundsOption[] = [
    {
      icon: 'Bank',
      label: strings('card.add_funds.cash'),
      description: strings('card.add_funds.cash_text'),
      enabled: true,
      onPress: buy,
      testID: ids.FUND_WITH_CASH,
    },
    {
      icon: 'SwapVertical',
      label: strings('card.add_funds.swap'),
      description: strings('card.add_funds.swap_text', { symbol: token?.symbol ?? '' }),
      enabled: canSwap && isKnown && token.decimals !== undefined,
      onPress: swap,
      testID: ids.FUND_BY_SWAP,
    },
  ];
  return options
    .filter(({ enabled }) => enabled)
    .map(({ icon, label, description, onPress, testID }) => (
      <ListItem
        key={testID}
        startAccessory={<Icon name={icon} size="lg" />}
        title={label}
        description={description}
        descriptionProps={{ color: TextColor.TextAlternative }}
        onPress={onPress}
        testID={testID}
      />
    ));
}

/**
 * What is bought arrives in the selected account, and the card may spend from another one. Returns whether the account
 * has changed.
 */
function selectHolder(token: CardFundingToken | undefined): boolean {
  const { AccountTreeController } = EngineHolder.context;
  const holder = getInternalAccountByAddress(token?.walletAddress ?? '');
  const groupId = holder && AccountTreeController.getAccountContext(holder.id)?.groupId;
  if (!groupId || groupId === AccountTreeController.getSelectedAccountGroup()) return false;
  AccountTreeController.setSelectedAccountGroup(groupId);
  return true;
}

function getAssetId(token: CardFundingToken | undefined): string | undefined {
  if (!token?.address || !token.caipChainId) return undefined;
  return `${token.caipChainId}/${isSolanaChainId(token.caipChainId) ? 'token' : 'erc20'}:${token.address}`;
}
